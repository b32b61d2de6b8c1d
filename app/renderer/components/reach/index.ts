export { holeOver } from './holeOver';
export { type DialogSight, keepInReach } from './keepInReach';
