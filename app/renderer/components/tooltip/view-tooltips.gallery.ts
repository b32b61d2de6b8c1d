/*
 * Draws one scene with info tooltips on several sides of their targets, in different themes,
 * together with a hover tooltip. The info tooltips are rendered straight into their wrapper, while
 * the hover one has to be provoked by a pointer event and waited for.
 */
import $ from 'jquery';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { hoverTooltips, type TooltipAttributes, TooltipComponent, TooltipModel } from '.';

const addTarget = (place: HTMLElement, left: number, top: number) =>
  $('<button class="button">Target</button>').css({ position: 'fixed', left, top }).appendTo(place);

/**
 * Permanent by default, so that a tooltip does not time out while the scene is looked at; the
 * attributes are spread last and could override this.
 */
function show(attributes: TooltipAttributes): void {
  const model = new TooltipModel({ isPermanent: true, ...attributes });
  $('#tooltip-wrapper').append(new TooltipComponent({ model }).render().el);
}

export default {
  scenes: {
    async all(place) {
      show({ text: 'Above its target', $targetEl: addTarget(place, 120, 140) });
      show({ text: 'On the right', position: 'right', $targetEl: addTarget(place, 420, 140) });
      show({ text: 'Link copied', theme: 'black', position: 'center' });
      show({
        text: 'Your microphone is off. Turn it on, so that the others in the conference can hear you.',
        icon: { iconType: 'close', iconNamespace: 'actions' },
        theme: 'basic',
        position: 'bottom',
        $targetEl: addTarget(place, 700, 590),
      });

      hoverTooltips.enable();
      const [hovered] = addTarget(place, 120, 420).attr('data-melbo-title', 'Start a video call');
      hovered?.dispatchEvent(new MouseEvent('mouseover', { bubbles: true, clientX: 140, clientY: 430 }));
      // The scene is finished once the hover tooltip describes its target. Checking isConnected as
      // well ends the loop if the target is taken away first, which would otherwise wait for ever.
      while (hovered?.isConnected && !hovered.hasAttribute('aria-describedby'))
        await new Promise(requestAnimationFrame);
    },
  },
} satisfies GalleryPage;
