export { LivingRecords } from './LivingRecords';
export { OwningCollection } from './OwningCollection';
export { listOfAnswer, PagedCollection, type PageOptions, unsentRequest } from './PagedCollection';
export { route } from './route';
