import $ from 'jquery';

/** Views fade and slide by script, which the style sheet's rule for less motion cannot reach. Returns the undo. */
export function followMotionWish(): () => void {
  const wish = matchMedia('(prefers-reduced-motion: reduce)');
  const follow = () => {
    $.fx.off = wish.matches;
  };
  follow();
  wish.addEventListener('change', follow);
  return () => wish.removeEventListener('change', follow);
}
