/** Of a menu's focus: a dialog has opened over it. It would go on lying over the dialog, whose keys it no longer gets. */
export const isLostToDialog = ({ relatedTarget }: Pick<FocusEvent, 'relatedTarget'>) =>
  relatedTarget instanceof Element && relatedTarget.closest('[aria-modal]') !== null;
