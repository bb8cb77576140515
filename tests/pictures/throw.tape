210 p0 kRight 210
302 p0 btnA 302
305 p0 kRight -210
307 p0 btnA -302
