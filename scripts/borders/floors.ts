/** The folders of `app/renderer`, lowest first. Each imports only from the rows above its own in this table. */
const foundation = [['core'], ['components'], ['connection']];

const records = [
  ['records/living'],
  ['records/users'],
  ['records/rooms'],
  ['records/settings'],
  ['records/documents'],
  ['records/messages'],
  ['records/chats'],
  ['records/calls'],
  ['records'],
];

const features = [
  ['contacts', 'message-actions', 'call-engine', 'remote-control', 'notifications', 'link-previews', 'sign-in'],
  ['groups', 'documents', 'reactions'],
  ['media'],
  ['messages', 'calls', 'chat-info'],
  ['composer', 'pins', 'message-search'],
  ['dialog', 'conference', 'profile'],
  ['chats', 'settings'],
];

const frame = [['containers'], ['startup', 'pages']];

export const floors: readonly (readonly string[])[] = [...foundation, ...records, ...features, ...frame];

/** These are imported through their `index.ts` alone. */
export const foldersWithPublicFace: ReadonlySet<string> = new Set([...records, ...features].flat());
