import { BaseCollection, type BaseModel } from '../../connection/rest';
import { config } from '../../core/config';

export interface StickerPack {
  name: string;
  mainTitlePic: string;
  list: { fullPic: string }[];
}

/** The packs of the server that the page points at. They are asked for until they have come once. */
class StickerPacks extends BaseCollection<BaseModel<Partial<StickerPack>>> {
  override url = '/stickers';
  private fetchedFrom?: string;

  get fetched(): boolean {
    return this.fetchedFrom === config.APIHost;
  }

  get packs(): StickerPack[] {
    return this.map(({ attributes: { name = '', mainTitlePic = '', list } }) => ({
      name,
      mainTitlePic: String(mainTitlePic),
      list: Array.isArray(list) ? list.filter((sticker) => typeof sticker?.fullPic === 'string') : [],
    }));
  }

  override modelId(attributes: { _id?: string }): string | undefined {
    return attributes._id;
  }

  override parse(answer: { data?: { stickers?: unknown } }): unknown[] {
    const stickers = answer?.data?.stickers;
    // A refusal inside a good envelope leaves the packs to be asked for again.
    if (!Array.isArray(stickers)) return [];
    this.fetchedFrom = config.APIHost;
    return stickers.filter(Boolean);
  }
}

export const StickersCollection = new StickerPacks();
