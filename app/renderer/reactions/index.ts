export { reactionsQueries } from './catalogue/reactionsQueries';
export { MessageFooterReactions } from './chips/MessageFooterReactions';
export { MessageFragmentReactions } from './chips/MessageFragmentReactions';
export { MessageDetailsModal } from './details/MessageDetailsModal';
export { ReactionsList } from './picker/ReactionsList';
export { ReactionsSelect } from './picker/ReactionsSelect';
export {
  REACTIONS_SOCKET,
  ReactionsChangedGlobalHandlerStore,
  type ReactionsUpdate,
  type ToggleReaction,
  updateReactionsInMessage,
  useToggleMessageReaction,
} from './toggling';
