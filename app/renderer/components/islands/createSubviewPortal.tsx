import { type ComponentType, createElement, type ReactElement } from 'react';
import { ErrorBoundary } from './ErrorBoundary';
import { PrivatePortal } from './PrivatePortal';

export interface ComponentSubview<Props extends object> {
  component: ComponentType<Props>;
  props?: NoInfer<Props>;
  container: Element;
}

export function createSubviewPortal<Props extends object>({
  component,
  props,
  container,
}: ComponentSubview<Props>): ReactElement {
  return (
    <ErrorBoundary name={component.displayName || component.name || 'Subview'}>
      <PrivatePortal container={container}>{createElement(component, { ...props } as Props)}</PrivatePortal>
    </ErrorBoundary>
  );
}
