"""What the program starts reaches the Custom folders only; the story itself, which runs outside, reaches all."""


def play(stage):
    stage.CallFunction('Burglar', 'Steal')
    import Burglar
    for name, result in Burglar.tried:
        stage.Log(name, '-', result)
    with open('Custom/Notes.txt', 'w') as notes:
        notes.write('free again')
    stage.Log('free again')
