import $ from 'jquery';

/** What lies around the chats takes no clicks while the user picks one of them. */
export function coverFrame(isCovered: boolean): void {
  $('.handle-blur').toggleClass('handle-blur--active', isCovered).prop('inert', isCovered);
}
