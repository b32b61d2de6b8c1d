export { MVC_GLOBAL_EVENT } from '../../core/bus';
export { ComposeChildren } from './ComposeChildren';
export { type ComponentSubview, createSubviewPortal } from './createSubviewPortal';
export { ErrorBoundary } from './ErrorBoundary';
export {
  MVC_COLLECTION_EVENT,
  MVC_MODEL_EVENT,
  useChannelEvent,
  useMvcCollection,
  useMvcGlobalEvent,
  useMvcModel,
} from './mvcHooks';
export { PrivatePortal } from './PrivatePortal';
export { prepareComponentTree } from './prepareComponentTree';
export { addComponentSubview, removeComponentSubview, SubviewStore } from './SubviewStore';
export { Subviews } from './Subviews';
export { createStrictContext, useStrictContext } from './strictContext';
export { useControlledState } from './useControlledState';
export { useEvent, useEventCallback } from './useEvent';
export { useLoadedModule } from './useLoadedModule';
export { ButtonGroupContext, type ButtonGroupValue, useNestedProps } from './useNestedProps';
