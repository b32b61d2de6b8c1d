/*
 * Shows a popup with a map on which one point is chosen, and sends that point as a location
 * message. The map is built once the popup is shown, and the search for the user's position starts
 * with it. A found position, a click, a dragged marker and Enter on the map all end in choose(),
 * which stores the point, enables Send and asks for the address. send() reads just the stored
 * point and address, so it never waits for a request. remove() has to stop whatever is still under
 * way: the wait, the request, the menu and the map.
 */
import $ from 'jquery';
import L from 'leaflet';
import markerPicture from '../../../../assets/images/maps/ic-place.svg';
import { ContextMenuComponent, ContextMenuModel, pointerOf } from '../../components/context-menu';
import { whenShown } from '../../components/focus';
import { BasePopupView, setButtonDisabled } from '../../components/popup';
import { View } from '../../components/view';
import { APP_EVENTS, channel } from '../../core/bus';
import { SEND_MESSAGE_TYPE, SENDING_TYPE_CONTEXT_MENU } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { Event } from '../../core/mvc';
import { buildMessage, type SendOptions, unsentMessages } from '../../message-actions';
import { type LatLng, type MessageModel, mapServices } from '../../records/messages';
import { FALLBACK_POINT, GeolocationService } from './GeolocationService';
import { LocationMapsTooltipView } from './LocationMapsTooltipView';
import template from './LocationMapsView.hbs';
import { mapTexts } from './mapTexts';
import 'leaflet/dist/leaflet.css';
import './LocationMapsView.css';

const START_ZOOM = 13;
/**
 * Wide enough to find one's own region by hand while no position is known.
 */
const WAITING_ZOOM = 4;
const MAX_ZOOM = 18;

/** Lets the user choose a point on a map, and sends it with its address. */
@View({ className: 'popup-layout', escapeEvent: 'location' })
export class LocationMapsView extends BasePopupView<undefined, { roomID: string }> {
  declare private latLng?: LatLng;
  /**
   * Undefined while the request runs and after it has failed; the message then goes with an empty
   * text.
   */
  declare private address?: string;
  declare private map?: L.Map;
  /**
   * True from the start of an animated zoom to its end; endMap() needs it to choose the moment of
   * removal.
   */
  declare private isZooming?: boolean;
  declare private contextView?: ContextMenuComponent;
  declare private addressRequest?: AbortController;
  declare private isRemoved?: boolean;
  declare private stopWaiting?: () => void;

  render(): this {
    this.$el.html(template()).attr('aria-label', localizationManager.get('location'));
    setButtonDisabled(this.$('.js-submit-btn'), true);
    // Leaflet measures its container when it sets the view, so the map has to wait until the popup
    // is laid out.
    this.stopWaiting = whenShown(this.el, () => this.initMaps());
    return this;
  }

  @Event('click .js-cancel-btn')
  cancelChoice(): void {
    this.remove();
  }

  @Event('click .js-submit-btn')
  send(_event?: unknown, options?: SendOptions): void {
    // Enter on the popup gets here without the button, so the disabled button alone doesn't keep
    // an empty choice back.
    if (!this.latLng) return;
    const chats = channel('chats-channel');
    const target: MessageModel | undefined = chats.request(APP_EVENTS.MESSAGE_REPLY_MODEL);
    const replyMessage = target?.get('_id') ? target : null;
    const { roomID } = this.options;
    const message = buildMessage('location', {
      roomID,
      location: this.latLng,
      message: this.address ?? '',
      replyMessage,
    });
    // Without a message the popup stays open and the reply stays attached, which is why the reply
    // is closed only after this.
    if (!message) return;
    if (replyMessage) chats.trigger(APP_EVENTS.MESSAGE_REPLY_CLOSE);
    unsentMessages.send(message, options);
    this.remove();
  }

  /** On the map, Enter chooses its middle. */
  @Event('keydown')
  sendByEnter({ key, target }: JQuery.KeyDownEvent): void {
    // Keys pressed on the buttons or the map bubble up to here as well. Without the check of the
    // target, Enter on Cancel would send.
    if (key === 'Enter' && target === this.el) this.send();
  }

  @Event('contextmenu .js-submit-btn')
  renderSendContextMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    event.stopPropagation();
    const withoutSound = {
      option: SENDING_TYPE_CONTEXT_MENU.WITHOUT_SOUND,
      title: localizationManager.get('send-without-sound'),
      action: () => this.send(event, { type: SEND_MESSAGE_TYPE.WITHOUT_SOUND }),
    };
    const $targetEl = $(event.currentTarget);
    const model = new ContextMenuModel({ items: [withoutSound], $targetEl, ...pointerOf(event) });
    this.contextView = new ContextMenuComponent({ model }).open();
  }

  /**
   * May run more than once, and also before the map exists, so each step copes with having nothing
   * to stop. The flag also holds off a position that arrives later, since that search can't be
   * cancelled.
   */
  remove(): this {
    this.isRemoved = true;
    this.stopWaiting?.();
    this.addressRequest?.abort();
    this.contextView?.remove();
    this.endMap();
    return super.remove();
  }

  /** A change of zoom ends by a timer, which must still find the map. */
  private endMap(): void {
    // Taken out of the field first, so a second remove() finds no map to remove again.
    const { map } = this;
    this.map = undefined;
    // The timeout lets Leaflet finish its own work on "zoomend" before the map goes.
    if (this.isZooming) map?.once('zoomend', () => setTimeout(() => map.remove()));
    else map?.remove();
  }

  /** A device may take half a minute to tell its position, or never do. Meanwhile the user can choose a point. */
  private initMaps(): void {
    const container = this.$('.modal-map')[0] as HTMLElement;
    const map = L.map(container, { zoomControl: false, attributionControl: false, maxZoom: MAX_ZOOM, minZoom: 1 });
    // Only a view, not a choice: latLng stays unset, so Send stays disabled.
    this.map = map.setView(FALLBACK_POINT, WAITING_ZOOM);
    const followZoom = (isZooming: boolean) => () => {
      this.isZooming = isZooming;
    };
    map.on({ zoomanim: followZoom(true), zoomend: followZoom(false) });
    const tiles = mapServices.tiles();
    // A tile of 512 pixels covers what four of 256 would, so it is taken from one level lower:
    // zoom 13 asks for tiles of level 12. Without a tile service the map stays blank, but a point
    // can still be chosen.
    if (tiles) L.tileLayer(tiles, { tileSize: 512, zoomOffset: -1, maxZoom: MAX_ZOOM }).addTo(map);

    const icon = L.icon({ iconUrl: markerPicture, iconSize: [55, 65], iconAnchor: [27, 43] });
    // Not on the map yet; mark() adds it with the first point.
    const marker = L.marker(FALLBACK_POINT, { icon, draggable: true, alt: mapTexts().t('marker') });
    const mark = (point: LatLng) => {
      marker.setLatLng(point).addTo(map);
      void this.choose(point);
    };
    // The map repeats the world sideways, so a click can give a longitude of 190; wrap() makes it
    // -170.
    const moveTo = (latLng: L.LatLng) => mark(latLng.wrap());
    marker.on('dragend', () => moveTo(marker.getLatLng()));
    map.on('click', ({ latlng }) => moveTo(latlng));
    // The arrows move the map, so the keyboard's click is in its middle.
    map.on('keypress', ({ originalEvent: { key, target } }) => {
      if (key === 'Enter' && target === container) moveTo(map.getCenter());
    });

    this.addControls(map);
    void GeolocationService.getLocation().then((point) => {
      // The search may outlast the popup, and a point the user has chosen meanwhile goes before
      // the one that was found.
      if (this.isRemoved || this.latLng) return;
      map.setView(point, START_ZOOM);
      mark(point);
    });
  }

  private addControls(map: L.Map): void {
    const zoomInTitle = localizationManager.get('location-maps-modal-zoom-in');
    const zoomOutTitle = localizationManager.get('location-maps-modal-zoom-out');
    L.control.zoom({ position: 'topright', zoomInTitle, zoomOutTitle }).addTo(map);

    const hint = new LocationMapsTooltipView().render();
    this.subviews = [hint];
    // Otherwise a click on the hint would also reach the map and choose the point beneath it.
    L.DomEvent.disableClickPropagation(hint.el);
    // A bare control has no element of its own, so onAdd hands it the hint that is already
    // rendered.
    Object.assign(new L.Control({ position: 'bottomright' }), { onAdd: () => hint.el }).addTo(map);
  }

  /** Only the latest point's answer counts. Until it comes, or when it fails, no other place's address goes along. */
  private async choose({ lat, lng }: LatLng): Promise<void> {
    // A plain copy, because a point from the map is a Leaflet object with more to it than the two
    // numbers.
    this.latLng = { lat, lng };
    this.address = undefined;
    this.$('.js-popup-title').text(localizationManager.get('location'));
    setButtonDisabled(this.$('.js-submit-btn'), false);
    this.addressRequest?.abort();
    this.addressRequest = new AbortController();
    // Kept for this call: by the time the answer comes, the field may hold the request of a newer
    // point.
    const { signal } = this.addressRequest;
    try {
      const { address } = await GeolocationService.getLocationNameByCoordinates(this.latLng, signal);
      if (!signal.aborted) this.setAddressName(address);
    } catch (error) {
      // An aborted request fails too, but that is expected when the point moves or the popup
      // closes, so it isn't logged.
      if (!signal.aborted) log.warn('The address of a point could not be found', String(error));
    }
  }

  private setAddressName(address: string): void {
    this.address = address;
    // Set as text, because the address comes from another service and may contain markup.
    this.$('.js-popup-title').text(address);
  }
}
