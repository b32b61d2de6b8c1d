import type { ComponentType } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { find } from '../common/dom';
import { ContainerProvider } from './ContainerProvider';
import { smallPageContainer } from './smallPageContainer';
import { ThemeProvider } from './ThemeProvider';

/** At once: the host shows the window as soon as it has painted, and that picture must not be an empty one. */
export function renderSmallPage(View: ComponentType, container = smallPageContainer): Root {
  const root = createRoot(find('#root'));
  flushSync(() =>
    root.render(
      <ContainerProvider container={container}>
        <ThemeProvider>
          <View />
        </ThemeProvider>
      </ContainerProvider>,
    ),
  );
  return root;
}
