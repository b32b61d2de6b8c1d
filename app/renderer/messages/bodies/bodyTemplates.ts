import { SafeMarkup } from '../../../ui/icon';
import { formatChatMessage } from '../../components/template-helpers';
import { linkify, type PagePreview } from '../../core/helpers';
import { injector } from '../../core/injector';
import { linkCardTemplate } from '../../link-previews';
import { addressOnServer, type MessageData, mapLink, mapServices } from '../../records/messages';
import contact from './contactMessage.hbs';
import suiteDocument from './documentMessage.hbs';
import place from './locationMessage.hbs';
import sticker from './stickerMessage.hbs';
import text from './textMessage.hbs';
import './bodies.css';
import './text.css';

interface ContactData {
  vcard?: { fullName?: string; phoneNumber?: string; isCityPhone?: boolean };
  /** Without a call manager nobody can call. */
  activeCall?: boolean;
  mayCall?: boolean;
  maxNumberLength?: number;
}

type LocationData = Pick<MessageData, 'location'> & { markerColor?: string };
type DocumentData = Pick<MessageData, 'nerloDocument' | 'message'> & { canOpenDocument?: boolean };

export function textMessageTemplate(markup: SafeMarkup, metadata?: PagePreview): string {
  return text({ text: markup, card: metadata && new SafeMarkup(linkCardTemplate(metadata)) });
}

/** Call `showStickerFallback` once it is in the page. */
export function stickerMessageTemplate({ message = '' }: Pick<MessageData, 'message'>): string {
  return sticker({ address: addressOnServer(message) });
}

export function locationMessageTemplate({ location, markerColor }: LocationData): string {
  if (!location) return '';
  const point = [location.lat, location.lng].map((degrees) => Number(degrees).toFixed(5)).join(', ');
  return place({ link: mapLink(location), point, picture: mapServices.staticMap(location, markerColor) });
}

export function documentMessageTemplate(data: DocumentData): string {
  const caption = linkify(formatChatMessage(data.message, []));
  return suiteDocument({
    ...data,
    icon: injector.get('icon.registry').get('nerlo-document', 'documents', { options: { ...data.nerloDocument } }),
    caption: caption && new SafeMarkup(caption),
  });
}

export function contactMessageTemplate(data: ContactData): string {
  return contact({ ...data, canCall: data.vcard?.isCityPhone && data.mayCall });
}
