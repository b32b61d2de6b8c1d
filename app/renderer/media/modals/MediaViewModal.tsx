/*
 * Draws the modal dialog around a photo or a video: close button, step buttons on both sides,
 * loader, error text and footer. The viewer object passed in holds the state and the handlers, and
 * this frame keeps none of its own. Stepping calls the viewer, which then renders the frame again
 * with another record.
 */
import clsx from 'clsx';
import { type PropsWithChildren, useRef } from 'react';
import { takeFocus, trapFocus } from '../../components/focus';
import { PrivatePortal } from '../../components/islands';
import { keepEnterInside } from '../../components/kit/keys';
import { pageElement } from '../../components/kit/pageElement';
import { drawnIcon } from './drawnIcon';
import { ViewerFooter, type ViewerFooterProps } from './ViewerFooter';
import { viewerTexts } from './viewerTexts';
import '../viewers/frame/viewer.css';
import './MediaViewModal.css';

/**
 * `isVisible` changes the button's class and does not unmount it.
 */
interface StepButtonProps {
  icon: 'prev' | 'next';
  label: string;
  isVisible: boolean;
  onClick(): void;
}

/**
 * The icon is set as inner HTML, which React does not allow together with children, so the button
 * gets its name from `aria-label`.
 */
function StepButton({ icon, label, isVisible, onClick }: StepButtonProps) {
  // With a tab index of -1 the slot can take focus from code but is no stop for the Tab key.
  const slot = useRef<HTMLDivElement>(null);
  const step = () => {
    // The button goes while the next record loads; the focus waits beside it.
    takeFocus(slot.current);
    // Must come after the focus has moved, since this call can make the focused button disappear.
    onClick();
  };
  return (
    <div className="media-view__side" ref={slot} tabIndex={-1}>
      <button
        type="button"
        aria-label={label}
        className={clsx('media-view__round', !isVisible && 'media-view__round--absent')}
        onClick={step}
        {...drawnIcon(icon, 'actions')}
      />
    </div>
  );
}

/** The frame of both component viewers. It looks like the history's viewers, but no key steps to another picture. */
export function MediaViewModal({
  errorText,
  children,
  ...footer
}: PropsWithChildren<ViewerFooterProps & { errorText: string }>) {
  // `footer` collects the remaining props, so whatever `ViewerFooterProps` gains reaches the
  // footer without a change here.
  const { t } = viewerTexts();
  const { viewer, kindName } = footer;
  // The children stay mounted beside the loader, because a hidden picture or player still has to
  // load and report that it did. The context menu is blocked just for safe chats.
  return (
    <PrivatePortal container={pageElement('main-modal', '[MediaView] Failed while trying to create modal')}>
      <div
        ref={trapFocus}
        role="dialog"
        aria-modal="true"
        aria-label={kindName}
        className="popup-layout"
        onKeyDown={keepEnterInside}
        onContextMenu={(event) => viewer.isSafeChat && event.preventDefault()}
      >
        <div className="media-view media-view--components" data-theme="dark">
          <button
            type="button"
            aria-label={t('close')}
            data-melbo-title={t('close')}
            className="media-view__round media-view__close"
            onClick={viewer.closeModal}
            {...drawnIcon('close-gallery', 'actions')}
          />
          <div className="media-gallery">
            <StepButton
              icon="prev"
              label={t('previous')}
              isVisible={viewer.isPrevButtonVisible}
              onClick={viewer.handlePrevPage}
            />
            <div className="media-gallery__view">
              {children}
              {viewer.isLoaderVisible && <div className="media-view__notice" {...drawnIcon('loader', 'actions')} />}
              {viewer.hasError && (
                <p role="alert" className="media-view__notice">
                  {errorText}
                </p>
              )}
            </div>
            <StepButton
              icon="next"
              label={t('next')}
              isVisible={viewer.isNextButtonVisible}
              onClick={viewer.handleNextPage}
            />
          </div>
          <ViewerFooter {...footer} />
        </div>
      </div>
    </PrivatePortal>
  );
}
