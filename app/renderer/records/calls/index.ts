export {
  type CallHistoryChatAttributes,
  CallHistoryChatModel,
  type CallInfo,
  type LastConference,
} from './CallHistoryChatModel';
