/*
 * Fetches the gallery record of one message id, keeps it as attributes and flattens it for
 * display. An instance starts with fetched false; parse sets it to true only when the answer
 * carries a message, and until there is one toJSON gives nothing but that flag.
 */
import { BaseModel, safePath } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { filePath, type MessageRecord } from '../../../records/messages';

interface GalleryEntry {
  fetched: boolean;
  _id?: string;
  message?: MessageRecord;
  nextImageMessageId?: string | null;
  prevImageMessageId?: string | null;
  position?: number;
  totalCount?: number;
}

/** What the server says of one photo: its message, its neighbours and its place among the chat's photos. */
export class MediaImageModel extends BaseModel<GalleryEntry> {
  static {
    MediaImageModel.prototype.idAttribute = '_id';
  }

  constructor(readonly messageId: string) {
    super({ fetched: false });
  }

  url = (): string => safePath`/user/media/image/${this.messageId}`;

  parse(answer: unknown): Partial<GalleryEntry> {
    const data: Partial<GalleryEntry> = asRecord(asRecord(answer).data);
    const { message, nextImageMessageId, prevImageMessageId, position, totalCount } = data;
    // An answer without a message adds no attributes, so after a first request fetched is still
    // false, which tells this case apart from a loaded photo.
    if (!message) return {};
    // The model gets its _id only here, together with the message; before that only messageId
    // names the photo.
    return { message, nextImageMessageId, prevImageMessageId, position, totalCount, fetched: true, _id: message._id };
  }

  toJSON() {
    const { fetched, message, nextImageMessageId, prevImageMessageId, position, totalCount } = this.attributes;
    if (!message) return { fetched };
    return {
      fetched,
      user: message.user,
      timestamp: message.created,
      fileOriginalName: message.file?.file?.originalName,
      fileUrl: filePath(message.file?.file?.name ?? ''),
      currImage: message._id,
      nextImage: nextImageMessageId,
      prevImage: prevImageMessageId,
      position,
      total: totalCount,
    };
  }
}
