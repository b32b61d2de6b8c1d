export { createIpc } from './createIpc';
export { createRpcLink } from './createRpcLink';
export { HostLine, type Transport } from './HostLine';
export { captureMembers, messengerMembers } from './members';
