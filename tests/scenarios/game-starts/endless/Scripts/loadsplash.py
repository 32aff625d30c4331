def RemoveSplashScreen():
    while True: pass
