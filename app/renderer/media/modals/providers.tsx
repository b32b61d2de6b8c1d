import { type ComponentType, lazy, type PropsWithChildren, Suspense, useEffect, useMemo } from 'react';
import { createStrictContext, useStrictContext } from '../../components/islands';
import { useEscapeKey } from '../../components/kit/keys';
import { useActiveChatContext } from '../../records/chats';
import { useFollowedRecords } from './followRecords';
import { PHOTOS, VIDEOS, type ViewerKind } from './viewerKinds';
import type { ViewerControls } from './viewerStores';

/** Holds Escape already while the viewer's code is on its way. */
function OpenViewer({ onEscape, children }: PropsWithChildren<{ onEscape(): void }>) {
  useEscapeKey(onEscape);
  return <Suspense>{children}</Suspense>;
}

/** The provider stands inside an `ActiveChat`, and lives for one chat. */
function createViewerProvider(kind: ViewerKind, Viewer: ComponentType) {
  const context = createStrictContext<ViewerControls>();
  const { openModal, closeModal } = kind.store.getState();

  function Provider({ children }: PropsWithChildren) {
    const isOpen = kind.store.use.isOpen();
    const value = useMemo(() => ({ isOpen, openModal, closeModal }), [isOpen]);
    useFollowedRecords(kind, useActiveChatContext().chat.roomID ?? '');
    // Or the picture would come back over the next chat.
    useEffect(() => closeModal, []);
    return (
      <context.Provider value={value}>
        {children}
        {isOpen && (
          <OpenViewer onEscape={closeModal}>
            <Viewer />
          </OpenViewer>
        )}
      </context.Provider>
    );
  }

  return [Provider, () => useStrictContext(context)] as const;
}

export const [MediaImageModalContext, useMediaImageModal] = createViewerProvider(
  PHOTOS,
  lazy(async () => ({ default: (await import('./MediaImageModal')).MediaImageModal })),
);

export const [MediaVideoModalContext, useMediaVideoModal] = createViewerProvider(
  VIDEOS,
  lazy(async () => ({ default: (await import('./MediaVideoModal')).MediaVideoModal })),
);
