/*
 * Ties the photo and video viewers to a chat: whatever stands below a provider can open a viewer
 * through its hook, and the provider draws that viewer after its children. The open state sits in
 * the store of the given kind, so a call to openModal sets isOpen there, the provider renders
 * again, and OpenViewer is mounted. OpenViewer loads the viewer's code on demand and ends with
 * closeModal.
 */
import { type ComponentType, type Context, type PropsWithChildren, useEffect, useMemo } from 'react';
import { createStrictContext, useLoadedModule, useStrictContext } from '../../components/islands';
import { useEscapeKey } from '../../components/kit/keys';
import { attention } from '../../core/attention';
import { useActiveChatContext } from '../../records/chats';
import { route } from '../../records/living';
import { useFollowedRecords } from './followRecords';
import { PHOTOS, VIDEOS, type ViewerKind } from './viewerKinds';
import type { ViewerControls } from './viewerStores';

type LoadViewer = () => Promise<{ Viewer: ComponentType }>;

/** Holds Escape already while the viewer's code is on its way. */
function OpenViewer({ onEscape, load }: { onEscape(): void; load: LoadViewer }) {
  // Both ways out end in the same callback, and both last just as long as this component is
  // mounted, which is while isOpen is true.
  useEscapeKey(onEscape);
  useEffect(() => route(attention.events, { uncover: onEscape }), [onEscape]);
  const code = useLoadedModule(load, true);
  return code && <code.Viewer />;
}

interface ViewerProviderProps extends PropsWithChildren {
  kind: ViewerKind;
  context: Context<ViewerControls | null>;
  load: LoadViewer;
}

/** Stands inside an `ActiveChat`, and lives for one chat. */
function ViewerProvider({ kind, context, load, children }: ViewerProviderProps) {
  // Read once without subscribing: the store's updates replace state fields and not its actions,
  // so closeModal keeps its identity and the cleanup below waits for unmounting.
  const { openModal, closeModal } = kind.store.getState();
  const isOpen = kind.store.use.isOpen();
  const value = useMemo(() => ({ isOpen, openModal, closeModal }), [isOpen, openModal, closeModal]);
  useFollowedRecords(kind, useActiveChatContext().chat.roomID ?? '');
  // Or the picture would come back over the next chat.
  useEffect(() => closeModal, [closeModal]);
  return (
    <context.Provider value={value}>
      {children}
      {isOpen && <OpenViewer onEscape={closeModal} load={load} />}
    </context.Provider>
  );
}

const mediaImageModalContext = createStrictContext<ViewerControls>();
const mediaVideoModalContext = createStrictContext<ViewerControls>();
/**
 * Kept at module level so that the loader stays the same function from one render to the next.
 */
const loadImageModal = async () => ({ Viewer: (await import('./MediaImageModal')).MediaImageModal });
const loadVideoModal = async () => ({ Viewer: (await import('./MediaVideoModal')).MediaVideoModal });

export function MediaImageModalContext(props: PropsWithChildren) {
  return <ViewerProvider {...props} kind={PHOTOS} context={mediaImageModalContext} load={loadImageModal} />;
}

export function MediaVideoModalContext(props: PropsWithChildren) {
  return <ViewerProvider {...props} kind={VIDEOS} context={mediaVideoModalContext} load={loadVideoModal} />;
}

export const useMediaImageModal = () => useStrictContext(mediaImageModalContext);

export const useMediaVideoModal = () => useStrictContext(mediaVideoModalContext);
