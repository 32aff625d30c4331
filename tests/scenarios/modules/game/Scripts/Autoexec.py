"""Counts the frames."""
import App


class Counter:
    frames = 0

    def Count(self, deadline):
        self.frames += 1
        print('frame', self.frames, flush=True)


counter = Counter()
process = App.PythonMethodProcess()
process.SetPriority(0)
process.SetInstance(counter, 'Count')


def Terminate():
    global process
    process = None
