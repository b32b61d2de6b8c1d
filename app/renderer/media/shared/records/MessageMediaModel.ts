import _ from 'underscore';
import { CHAT_MEDIA_TYPES } from '../../../core/consts';
import {
  getAllUrlsFromTextAndEntities,
  getMetadataFromUrls,
  isUrlsInEntities,
  type PagePreview,
} from '../../../core/helpers';
import { MessageModel, type MessageRecord } from '../../../records/messages';
import type { ItemRecord } from '../../items/itemData';

interface Link {
  text: string;
  href: string;
}

/** The links have lines of their own, so those at the text's end would only be said twice. */
function withoutTrailingLinks(text: string, links: Link[]): string {
  return links.reduceRight(
    (rest, link) => (rest.endsWith(link.text) ? rest.slice(0, -link.text.length).trim() : rest),
    text.trim(),
  );
}

/** One item of a list of a chat's media. In the list of links it also looks up their preview. */
export class MessageMediaModel extends MessageModel {
  private allUrls?: Link[];
  private preview?: Partial<PagePreview>;

  static ofList(record: MessageRecord, mediaType: number): MessageMediaModel {
    const item = new MessageMediaModel(record, { parse: true });
    if (mediaType === CHAT_MEDIA_TYPES.LINK) {
      item.preview = Reflect.get(record, 'metadata') ?? undefined;
      item.on('change:message change:entities', item.handleMessageUpdate, item).getMetadata();
    }
    return item;
  }

  override toJSON(): ItemRecord {
    // Tiles are square, whatever the picture's shape.
    const data = { ...super.toJSON(), viewFrame: undefined };
    const { allUrls: urls, preview } = this;
    if (!urls) return data;
    const description = preview?.description || withoutTrailingLinks(this.getMessage(), urls);
    return { ...data, urls, description, title: preview?.title, image: preview?.image };
  }

  private handleMessageUpdate(): void {
    if (isUrlsInEntities(this.get('entities'))) this.getMetadata();
    else this.trigger('destroy', this, this.collection);
  }

  private getMetadata(): void {
    const urls = getAllUrlsFromTextAndEntities(this.getMessage(), [...(this.get('entities') ?? [])]) ?? [];
    if (_.isEqual(urls, this.allUrls)) return;
    if (this.allUrls) this.preview = undefined;
    this.allUrls = urls;
    getMetadataFromUrls([...new Set(urls.map(({ href }) => href))], (preview) => {
      if (this.allUrls !== urls) return;
      this.preview = preview;
      this.trigger('change', this);
    });
  }
}
