// Every drawing that more than one icon shows, as path data on the grid of 24 unless it says otherwise.
export * from './devices';
export * from './logoMark';
export * from './people';
export * from './sheets';
export * from './signs';
export * from './things';
