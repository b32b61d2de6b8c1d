export { installFramework } from './installFramework';
export {
  COLLECTION_LISTENERS,
  Event,
  type ListenerRecord,
  ListenToCollection,
  ListenToModel,
  MODEL_LISTENERS,
} from './listenerDecorators';
export { Model, type Stored, StoredModel } from './modelDecorators';
export { noteChanges } from './noteChanges';
export { Attribute, Inject, InjectConfigProperty, ViewChild } from './propertyDecorators';
export type { ValidationRules } from './validation';
