export { LivingRecords } from './LivingRecords';
export { route } from './route';
