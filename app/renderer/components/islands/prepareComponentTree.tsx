/*
 * Creates a React root on a container and returns it with a function that renders a component
 * inside a provider stack, with optional modals beside it. The promise of that function settles by
 * whichever comes first: the mount effect resolves it, or an error that no boundary caught rejects
 * it.
 */
import { type ComponentType, createElement, type ReactNode, useEffect } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { ErrorBoundary } from './ErrorBoundary';
import { Subviews } from './Subviews';

interface ComponentTree<Props extends object> {
  container: Element;
  component: ComponentType<Props>;
  props?: NoInfer<Props>;
  /** The page's provider stack, with `Subviews` innermost. */
  initializer?: ComponentType<{ children: ReactNode }>;
  /** Renders the modal controllers beside the provider stack. */
  modals?: ComponentType;
}

function MountNotifier({ onMount, children }: { onMount: () => void; children: ReactNode }) {
  // Effects run after the commit, so `onMount` fires once the tree is in the DOM. Each call of
  // `renderComponentTree` passes a new `resolve`, which runs the effect again and settles the new
  // promise too.
  useEffect(() => onMount(), [onMount]);
  return children;
}

export function prepareComponentTree<Props extends object>({
  container,
  component,
  props,
  initializer: Initializer = Subviews,
  modals: Modals,
}: ComponentTree<Props>): { componentRoot: Root; renderComponentTree: () => Promise<void> } {
  let failMount: ((error: unknown) => void) | undefined;

  const componentRoot = createRoot(container, {
    // The boundaries log what they catch, with the name of the piece.
    onCaughtError: () => {},
    onUncaughtError: (error) => {
      console.error('[ComponentTree] Failed to render', error);
      // Once the mount has resolved the promise, rejecting it does nothing, so later errors are
      // only logged.
      failMount?.(error);
    },
  });

  const renderComponentTree = () =>
    new Promise<void>((resolve, reject) => {
      failMount = reject;
      componentRoot.render(
        <MountNotifier onMount={resolve}>
          <Initializer>{createElement(component, { ...props } as Props)}</Initializer>
          <ErrorBoundary name="ModalInitializer">{Modals && <Modals />}</ErrorBoundary>
        </MountNotifier>,
      );
    });

  return { componentRoot, renderComponentTree };
}
