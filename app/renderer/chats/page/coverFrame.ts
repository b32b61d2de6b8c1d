import $ from 'jquery';

/** What lies around the chats takes no clicks while the user picks one of them. Only a running call does. */
export function coverFrame(isCovered: boolean): void {
  $('.handle-blur:not(.conference)').toggleClass('handle-blur--active', isCovered).prop('inert', isCovered);
}
