/**
 * What each emitter raises: the event's name, and what its handlers get, in order. What a channel is asked for stands
 * here too, as the function that answers.
 *
 * Whoever raises an event, or answers a request, adds it from their own module:
 * `declare module '../core/bus' { interface BusEvents { [APP_EVENTS.DELETE_ROOM]: [room: Deletion] } }`.
 */
// biome-ignore-start lint/suspicious/noEmptyInterface: filled by declaration merging
export interface BusEvents {}
export interface AppChannel {}
export interface ChatsChannel {}
export interface SocketChannel {}
export interface ConferenceChannel {}
export interface CallsChannel {}
export interface CallRadio {}
export interface SearchChannel {}
export interface LocalizationChannel {}
export interface GroupMediaChannel {}
export interface DragAndDropChannel {}
export interface ServiceWorkerChannel {}
// biome-ignore-end lint/suspicious/noEmptyInterface: filled by declaration merging

export interface Channels {
  'app-channel': AppChannel;
  'chats-channel': ChatsChannel;
  'socket-channel': SocketChannel;
  'conference-channel': ConferenceChannel;
  'calls-channel': CallsChannel;
  'call-radio': CallRadio;
  'search-channel': SearchChannel;
  'localization-channel': LocalizationChannel;
  'group-media': GroupMediaChannel;
  'dragAndDrop-channel': DragAndDropChannel;
  'sw-channel': ServiceWorkerChannel;
}
