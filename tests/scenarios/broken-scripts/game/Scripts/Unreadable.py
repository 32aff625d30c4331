def Any(:
