import type { NotificationData } from '../clientMessage';

interface Options extends NotificationOptions {
  data?: NotificationData;
  image?: string;
  vibrate?: number[];
  renotify?: boolean;
  actions?: { action: string; icon: string; title: string }[];
}

export interface NotificationRecord {
  title: string;
  options: Options;
}

export class NotificationBuilder {
  private title = '';
  private options: Options = {};

  clear(): this {
    this.title = '';
    this.options = {};
    return this;
  }

  setTitle(title: string): this {
    this.title = title;
    return this;
  }

  setDirection(dir: Options['dir']): this {
    return this.set({ dir });
  }

  setLang(lang: Options['lang']): this {
    return this.set({ lang });
  }

  setBadge(badge: Options['badge']): this {
    return this.set({ badge });
  }

  setBody(body: Options['body']): this {
    return this.set({ body });
  }

  setTag(tag: Options['tag']): this {
    return this.set({ tag });
  }

  setIcon(icon: Options['icon']): this {
    return this.set({ icon });
  }

  setImage(image: Options['image']): this {
    return this.set({ image });
  }

  setData(data: Options['data']): this {
    return this.set({ data });
  }

  setVibrate(vibrate: Options['vibrate']): this {
    return this.set({ vibrate });
  }

  setRenotify(renotify: Options['renotify']): this {
    return this.set({ renotify });
  }

  setRequireInteraction(requireInteraction: Options['requireInteraction']): this {
    return this.set({ requireInteraction });
  }

  setActions(actions: Options['actions']): this {
    return this.set({ actions });
  }

  setSilent(silent: Options['silent']): this {
    return this.set({ silent });
  }

  getResult(): NotificationRecord {
    return { title: this.title, options: { ...this.options } };
  }

  private set(options: Options): this {
    Object.assign(this.options, options);
    return this;
  }
}
