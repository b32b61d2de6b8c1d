/*
 * Draws the stored toasts after its children and gives the components below it the toast
 * functions. Each toast has an error boundary of its own, so one that fails to render is removed
 * while the others stay.
 */
import type { ReactNode } from 'react';
import { useStore } from '../../../../shared/stores';
import { createStrictContext, ErrorBoundary, useStrictContext } from '../../islands';
import { Toast } from './Toast';
import { addToast, removeToast, ToastStore, updateToast } from './ToastStore';

/**
 * One lasting object, so a new toast does not re-render components for the context's sake.
 */
const toastActions = { addToast, updateToast, removeToast };

export const toastContext = createStrictContext<typeof toastActions>();

export const useToast = () => useStrictContext(toastContext);

export function ToastsProvider({ children }: { children?: ReactNode }) {
  const toasts = useStore(ToastStore, (state) => Object.values(state.toasts).flat());
  return (
    <toastContext.Provider value={toastActions}>
      {children}
      {toasts.map((toast) => (
        <ErrorBoundary key={toast.id} name="Toast" onError={() => removeToast(toast.id)}>
          <Toast {...toast} />
        </ErrorBoundary>
      ))}
    </toastContext.Provider>
  );
}
