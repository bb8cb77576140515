210 p0 kRight 210
285 p0 kRight -210
290 p0 btnS 290
295 p0 btnS -290
