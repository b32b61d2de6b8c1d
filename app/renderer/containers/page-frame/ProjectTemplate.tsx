import { memo } from 'react';
import { attention } from '../../core/attention';
import './ProjectTemplate.css';

const TOAST_CORNERS = [
  ['top', 'left'],
  ['top', 'right'],
  ['bottom', 'left'],
  ['bottom', 'right'],
] as const;

/** The fixed containers of the page. Drawn once and never again: views and portals fill them by id. */
export const ProjectTemplate = memo(function ProjectTemplate() {
  return (
    <>
      <div id="page" className="page" />
      <div id="main-modal" ref={attention.followDialogs} />
      <div id="tooltip-wrapper" />
      <div id="overlay-container" />
      <div id="context-menu-wrapper" />
      <div id="popover-wrapper" />
      <div id="toast-wrapper">
        {TOAST_CORNERS.map(([edge, side]) => (
          <ul
            key={`${edge}-${side}`}
            id={`toast-list-${edge}-${side}`}
            className={`ui-kit-toast-list ui-kit-toast-list--${edge} ui-kit-toast-list--${side}`}
          />
        ))}
      </div>
    </>
  );
});
