export { CLIENT_ACTION, CLIENT_MESSAGE, type ClientMessage } from './clientMessage';
export { notificationManager } from './notificationManager';
export { notificationServices } from './notificationServices';
export { bookmarkService } from './title/bookmarkService';
