export { Toast } from './Toast';
export {
  addToast,
  removeToast,
  TOAST_POSITIONS,
  TOAST_TYPES,
  type ToastOptions,
  ToastStore,
  updateToast,
} from './ToastStore';
export { ToastsProvider, toastContext, useToast } from './ToastsProvider';
export { WaitingToast } from './WaitingToast';
