210 p0 kRight 210
262 p0 kRight -210
265 p0 btnA 265
270 p0 btnA -265
