210 e1 kLeft 210
