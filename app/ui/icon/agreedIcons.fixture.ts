/**
 * What screens and styles may rely on, written down apart from the maps so that a test can hold one against the other.
 * A row: name and parameter | printed size | view box, where it differs | own classes | colours | options read.
 * In classes "__" stands for "svg-icon__"; a colour without a sign before it is a variable of the theme.
 */
const SELECT = `
  check | 15x11 | | | color-default
  arrow-down | 16 | | __more | color-default`;

/**
 * Gives four rows for a button that has an on and an off picture. Rows without the flag take
 * plainSize, and rows with it are 45x48, but the on picture changes at false and the off picture
 * at 1. For micro with 40, the second row is "micro-on isMicroSettingAvailable=false | 45x48" and
 * lacks conference-main-icon; for screen-shared with 47x45, that row keeps it. The text opens with
 * a line break, so the table it goes into has blank lines and two depths of indent, which remain
 * after splitting at line breaks alone.
 */
const toolButton = (name: string, flag: string, plainSize: string) => `
  ${name}-on | ${plainSize} | | ${name}-on-button | main-color-btn white conference-main-icon
  ${name}-on ${flag}=false | 45x48 | | ${name}-on-button | main-color-btn white${plainSize === '40' ? '' : ' conference-main-icon'}
  ${name}-off | ${plainSize} | | ${name}-off-button | color-mute white conference-main-icon
  ${name}-off ${flag}=1 | 45x48 | | ${name}-off-button | color-mute white conference-main-icon`;

/**
 * Six variable names with a space between them, from auth-logo-nerlo-gradient-1 to
 * auth-logo-nerlo-gradient-6, ready to stand in the colours column. Four rows of the logo table
 * use them and add their own colours after them: #fff twice, nothing for logo-nerlo-office, and
 * =white with auth-icon-logo for logo-sidebar-nerlo-cordo. A change to the number of stops or to
 * the prefix therefore alters four expectations at once, while both logo-white rows stay as they
 * are.
 */
const LOGO_COLOURS = [1, 2, 3, 4, 5, 6].map((stop) => `auth-logo-nerlo-gradient-${stop}`).join(' ');
/**
 * The two variables that all five browser rows have in common. The row for yandex ends with them;
 * the other four add browser-icon-secondary. A third name put here would be expected of yandex
 * too, so a colour that only some browsers need belongs in their own rows.
 */
const BROWSER_COLOURS = 'browser-icon-primary browser-icon-additional';
/**
 * Shared by the three rows of nerlo-document: plain, small and large. Their sizes and classes
 * differ, from 24 to 30x35, but the colours have to stay the same. The row for
 * nerlo-document-all-types stands apart from these and names nerlodoc-table-gradient-stop alone.
 */
const GREY_DOCUMENT = 'nerlodoc-other-gradient-start nerlodoc-other-gradient-stop';

/**
 * Each key holds a table of its own, so one name may mean different pictures: delete is 12 in
 * actions, 24 in dropMenu and 33x24 in dialer. Columns count by position, so an empty one keeps
 * its bars, and only those at the end may be dropped. In "hand-rising-on-indicator | 1em | 20 |
 * hand-rising | =currentcolor | size" the size is 1em, the view box 20, and "=" marks a colour
 * written out rather than a variable. A row with a parameter is an expectation beside the plain
 * row and repeats what stays the same. The keys select and ui.select share one text, so they
 * cannot drift apart.
 */
export const agreedIcons: Readonly<Record<string, string>> = {
  conferenceToolsMini: `
    micro-on-mini | 24 | | micro-on-button-mini | main-color-btn white conference-main-icon
    micro-off-mini | 24 | | micro-off-button-mini | color-mute white conference-main-icon
    micro-off-mini modification=stroke | 20 | | | color-default
    micro-on-indicator | 20 | | micro-on-indicator | main-color-btn | size color
    micro-off-indicator | 20 | | micro-off-indicator | main-color-btn-no-active | size color
    camera-on-mini | 24 | | camera-on-button-mini | main-color-btn white conference-main-icon
    camera-on-indicator | 20 | | camera-on-indicator | main-color-btn | size color
    camera-off-mini | 24 | | camera-off-button-mini | color-mute white conference-main-icon | size color
    camera-off-indicator | 20 | | camera-off-indicator | main-color-btn-no-active | size color
    audio-call-mini | 20 | | audio-call-button | main-color-btn white
    audio-on-mini | 24 | | audio-on-button-mini | main-color-btn white conference-main-icon
    audio-off-mini | 24 | | audio-off-button-mini | color-mute white conference-main-icon
    share-screen-mini | 20 | | share-screen-button | main-color-btn white | size color
    share-screen-mini modification=stroke | 20 | | | color-default | size color
    share-screen-on-indicator | 20 | | share-screen-on-indicator | main-color-btn | size color
    share-screen-off-indicator | 20 | 24 | share-screen-off-indicator | main-color-btn-no-active | size color
    share-document-off-indicator | 24 | | share-document-off-indicator | main-color-btn-no-active | size color
    switch-to-modal-mini | 24 | | __switch-to-modal | basic-color color-default
    hand-rising-on-indicator | 1em | 20 | hand-rising | =currentcolor | size
    hand-rising-on-indicator modification=stroke | 1em | 24 | hand-rising | =currentcolor | size
    hand-rising-off-indicator | 1em | 24 | hand-rising | =currentcolor
    finish-call-mini | 20 | 24 | __call-end | red-800 white`,
  conferenceTools: `
    ${toolButton('micro', 'isMicroSettingAvailable', '40')}
    ${toolButton('camera', 'isCameraSettingAvailable', '40')}
    ${toolButton('audio', 'isAudioSettingAvailable', '40')}
    ${toolButton('screen-shared', 'isSharingSettingsAvailable', '47x45')}
    audio-call | 34 | 40 | svg-icon __audiocall audio-call-button | main-color-btn white
    switch-to-modal | 24 | | __switch-to-modal | basic-color color-default
    switch-to-small | 24 | | __switch-to-small | color-default
    switch-to-full | 24 | | __switch-to-full | basic-color color-default
    finish-call | 20 | 24 | __call-end | red-800 white
    recording | 30 | | __recording | color-default
    share-screen | 20 | | share-screen-button | main-color-btn white
    screen-shared | 30 | | __screen-shared | color-default
    add-user | 30 | | __add-user | color-default
    settings | 26 | | __settings | color-default
    switch-to-mosaic-video | 24 | | __switch-to-mosaic-video | color-default
    switch-to-full-video | 24 | | __switch-to-full-video | color-default
    switch-to-full-video modification=stroke | 24 | | | color-default
    switch-to-full-screen | 24 | | __switch-to-full-screen | color-default
    reduce | 24 | | __reduce | color-default
    remote-control | 24 | | __remote-control __remote-control--fill | color-default basic-color
    remote-control modification=stroke | 24 | | __remote-control | color-default`,
  connectionQuality: 'connection-quality | 30 | | __quality | conference-connection-icon',
  callsHistoryTypes: `
    audio-call | 11 | | | color-default
    audio-call modification=gray | 11 | | | color-mute
    audio-call modification=incoming | 16 | | | color-default
    audio-call modification=outgoing | 16 | | | color-default
    video-call | 16 | | | color-default
    video-call modification=incoming | 16 | | | color-default
    video-call modification=outgoing | 16 | | | color-default`,
  callDropMenu: `
    leave-conference | 21x10 | | | red-800
    close-conference | 26x18 | | | red-800 basic-color`,
  participantMedia: `
    video | 24 | | __video-media | color-default
    secondary-video | 24 | | __secondary-video-media | color-default
    switch-media | 20 | | __switch-media | color-default
    switch-video | 24 | | __switch-video | color-default`,
  settings: `
    profile | 36 | | | #ffd181 =white
    interface | 36 | | | #7a8bee =white
    media | 36 | | | #81c784 =white
    localization | 36 | | | #fe9596 =white
    privacy | 36 | | | #95c5fe =white
    system-settings | 36 | 64 | | #c8a2c8 =white
    permissions | 24 | | __permissions | main-info-icon | size color
    return | 26 | -0.5 0 25 25 | | #0f0f0f
    add-image | 32 | | | main-info-icon`,
  actions: `
    close | 24 | | __close | keyboard-panel-button
    close-gallery | 30 | | | white
    next | 22x40 | | | white
    prev | 22x40 | | | white
    remove | 20 | | | red-800 white
    add | 16 | | __add | main-color-btn
    info | 16 | | __info | #ffffff
    edit | 24 | | __edit | main-color-btn
    search | 24 | | __search | color-default
    clear | 24 | | __clear | color-default
    copy | 24 | | __copy | #112d60
    copy-invite | 24 | | NONE | color-default
    copy-invite modification=stroke | 24 | | __copy | color-default
    delete | 12 | | | color-default
    delete modification=small | 12 | | __close-small CALLER | color-default
    details | 16 | | | color-default
    loader | 35 | | loader-icon | color-default | size color
    loader modification=new | 35 | 50 | __loader-spinner loader-spinner | color-default | size color
    back | 24 | | __back | color-default
    password-hidden | 24 | | __eye __eye--close | color-descr
    password-visible | 24 | | __eye __eye--open | color-default
    more | 4x18 | | | color-default
    upload | 44 | 22 | download-icon download-icon--active | main-download-color white
    download-file | 44 | 22 | download-icon download-icon--active | main-download-color white
    reload | 30 | 44 | download-icon download-icon--active | main-download-color white
    plus-circle-filled | 24 | | __plus-circle-filled | =currentcolor basic-color
    minus-circle-filled | 24 | | __minus-circle-filled | =currentcolor basic-color
    check-circle-filled | 24 | | __check-circle-filled | =currentcolor basic-color`,
  dropMenu: `
    archive-message | 24 | | | color-default
    copy | 24 | | | color-default
    delete | 24 | | __delete | color-default
    download | 24 | | __download | color-default
    edit | 24 | | __edit | color-default
    forward | 24 | | | color-default
    read-message | 19x10 | | | color-active
    reply | 24 | | | color-default
    select | 16 | | | color-default
    unread-message | 19x10 | | | color-descr
    more-tools | 24 | | __more-tools | color-default
    make-admin | 24 | | | color-default
    call | 24x16 | 16 | | color-default
    disable | 24 | | | color-default
    enable | 24 | | | color-default
    pin | 24 | | | color-default
    pin-user | 24 | | | color-default
    spotlight | 24 | | | color-default
    unpin | 24 | | | color-default
    leave | 24 | | | color-default
    go-to-message | 30 | 24 | | color-default
    micro-off | 24 | | | color-default
    camera-off | 24 | | | color-default
    info | 24x25 | | __delete | color-default`,
  emojiCategory: `
    recent | 20 | | | stickers-category-icon
    smileys-emotion | 20 | | | stickers-category-icon
    animals-nature | 20 | | | stickers-category-icon
    food-drink | 20 | | | stickers-category-icon
    travel-places | 20x21 | | | stickers-category-icon
    activities | 20 | | | stickers-category-icon
    objects | 14x20 | | | stickers-category-icon
    symbols | 18x20 | | | stickers-category-icon
    flags | 14x18 | | | stickers-category-icon`,
  audioPlayer: `
    play | 35 | | __play | gray-icon white
    stop | 35 | | | main-color-btn white`,
  sidebar: `
    chat | 32 | | __chat | color-default
    calls | 32 | | | color-default
    contacts | 32 | | | color-default
    contacts-no-active | 32 | | | main-sidebar-icon-color
    events | 32 | | | color-default`,
  infoPanel: `
    notification | 24 | | | main-info-icon white
    settings | 24 | | | main-info-icon
    room-leave | 24 | | | main-info-icon
    room-delete | 24 | | | main-info-icon
    shared-chats | 24 | | | main-info-icon
    share-contact | 24 | | | main-info-icon
    switch | 24 | | __info-panel __info-panel--close | color-default
    switch modification=open | 24 | | __info-panel __info-panel--open | color-default
    group-members | 24 | | | main-info-icon
    group-call-type | 30 | | | main-info-icon
    back | 6x11 | 9x16 | | color-default
    access-requests | 24 | | | main-info-icon
    access-requests modification=empty | 49 | 24 | | color-mute
    conference-members | 20 | | NONE | =currentcolor
    conference-members modification=active | 20 | | NONE | =currentcolor
    conference-requests | 20 | | NONE | blue-1800 white
    conference-requests modification=active | 20 | | NONE | blue-1800`,
  chatDetails: `
    channel | 16 | | __channel | =currentcolor
    group | 16 | | __group | =currentcolor
    group-call-type-conference | 16 | | __conference-chat __conference | =currentcolor
    drag-and-drop | 44x60 | | | popup-drag-icon
    pin | 16 | | | main-color-btn-mute
    mute | 16 | | __muted | main-color-btn-mute
    read-message | 19x10 | | __read-msg | message-unread
    unread-message | 19x10 | | __unread-msg | message-unread
    message-failed | 16 | | __failed | red-800 white | size color
    mention | 55 | 53 | | white color-mute
    mention-small | 20 | | | basic-color
    message-load | 16 | | __load svg-icon--rotate | color-active-gr color-mute-gr
    message-reply | 16 | | | color-descr
    message-forward | 16 | | | color-descr
    message-calls | 16 | | __message-calls | color-mute
    scroll-down | 55 | 54 | | white color-mute
    time | 13x17 | 13x14 | | color-mute
    go-to-chat | 28 | | __go-to-chat | go-to-icon-fill-default go-to-icon-stroke-default go-to-icon-arrow-default
    waiting-approve | 16 | | | color-mute`,
  media: `
    audio | 24 | | __audio | main-info-icon
    contact | 16 | | __contact | color-descr
    ext-number | 24 | | __ext-number | main-info-icon
    file | 24 | | __file | main-info-icon
    link | 21 | 18 | __link | main-info-icon
    location | 24 | | __location | color-default
    photo | 24 | | __image | main-info-icon
    stickers | 16 | | __sticker | color-default
    video | 24 | | __video | main-info-icon
    file-extension colorFileExtensions=#123456 | 30x36 | | __file-extension | #123456 white
    file-video | 44 | | __file-video | white main-color-btn-call-panel
    file-audio | 34 | | __file-audio | main-audio-file-icon white
    preview-photo | 50 | | __preview-photo | gray-800 white
    preview-video | 50 | | __preview-video | gray-800 white
    message-not-valid | 50 | | __message-not-valid | message-preview-bg message-preview-color
    undefined-link | | 35 | __undefined-link | #dbdce3 =white`,
  'keyboard-panel': `
    attachment | 24 | | __attachment | keyboard-panel-button
    send | 24 | | __send | color-service
    stickers | 22 | | __stickers | keyboard-panel-button
    check | 24 | | __key-check | keyboard-panel-button`,
  logo: `
    logo | 44 | | __logo __logo--nerlo | ${LOGO_COLOURS} #fff
    logo-sidebar-nerlo | 44 | | __logo __logo--sidebar | ${LOGO_COLOURS} #fff
    logo-nerlo-office | 25x24 | | __logo __logo--nerlo-office | ${LOGO_COLOURS}
    logo-white | 64 | | __logo | #fff
    logo-white modification=light | 64 | | __logo | basic-color
    logo-sidebar-nerlo-cordo | 154x32 | | __logo __logo--nerlo-cordo | ${LOGO_COLOURS} =white auth-icon-logo`,
  dialer: `
    dialer | 34 | 24 | __dialer |
    delete | 33x24 | | | main-color-btn-call-panel color-default`,
  ombra: 'menu | 28 | | __ombra-menu | nerlo-menu',
  headingTools: 'audio-call | 24 | | __heading-call | color-default',
  hintArrow: 'arrow | 79x43 | | | color-default',
  userAvatar: `
    archive-avatar | 44 | | | main-archive-avatar white
    system-avatar | 44 | | | blue-1700 white
    user-avatar | 60 | 80 | | white
    user-avatar-close | 20 | | __avatar-close | red-800 basic-color white
    plus-seven | 44 | | | #dbdce3 =white`,
  memberRole: `
    admin | 20 | | __admin | color-active white
    admin-indicator | 21x20 | | __admin-indicator | main-color-btn | size color
    demoted-admin-indicator | 24 | | __demoted-admin-indicator | main-color-btn | size color
    speaker | 20 | | __speaker | color-active white
    speaker-indicator | 21x20 | | __speaker-indicator | main-color-btn | size color
    demoted-speaker-indicator | 24 | | __demoted-speaker-indicator | main-color-btn | size color
    temp-speaker-indicator | 1em | 21x20 | ui-kit-icon__temp-speaker |
    demoted-temp-speaker-indicator | 1em | 24 | ui-kit-icon__temp-speaker |
    phone | 12 | | __phone | main-color-btn`,
  moreInfo: 'more | 24 | | __more-info | info-panel-switch-arrow',
  select: SELECT,
  check: `
    check | 19 | 18x19 | __check | color-default
    check-small | 16 | 18 | | basic-color`,
  ui: `
    play | 35 | | | gray-icon white
    pause | 35 | | | main-color-btn white
    chevron | 16 | | | color-default
    chat-filled | 32 | | | main-color-btn`,
  'ui.select': SELECT,
  'ui.radio': 'checked | 17 | | | color-default basic-color',
  browsers: `
    chrome | 50 | | __browser-chrome | ${BROWSER_COLOURS} browser-icon-secondary
    yandex | 50 | | __browser-yandex | ${BROWSER_COLOURS}
    firefox | 50 | | __browser-firefox | ${BROWSER_COLOURS} browser-icon-secondary
    ms-edge | 50 | | __browser-ms-edge | ${BROWSER_COLOURS} browser-icon-secondary
    safari | 50 | | __browser-safari | ${BROWSER_COLOURS} browser-icon-secondary`,
  documents: `
    nerlo-document | 28x34 | | __nerlodocument | ${GREY_DOCUMENT}
    nerlo-document modification=small | 24 | | __nerlodocument __nerlodocument--small | ${GREY_DOCUMENT}
    nerlo-document modification=large | 30x35 | 32x38 | __nerlodocument __nerlodocument--large | ${GREY_DOCUMENT}
    nerlo-document-all-types | 24 | | __nerlodocument | nerlodoc-table-gradient-stop
    nerlo-document-extension | 24 | | __nerlodocument-extension | color-default | size color
    nerlo-document-extension modification=stroke | 24 | | __nerlodocument-extension | main-info-icon | size color
    convert-to-document | 20x16 | | __convert-to-document | color-default
    copy-document | 24 | | __copy-document | color-default
    upload-document | 24 | | __upload-document | color-default
    open-document | 24 | | __open-document | color-default
    delete-document | 24 | | __delete-document | color-default`,
  toast: `
    info | 24 | | __toast-info | main-color-btn basic-color | size
    success | 24 | | __toast-success | green-900 basic-color | size`,
};
