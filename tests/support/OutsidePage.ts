import { expect } from 'playwright/test';
import type { Account } from '../../local-server';
import { PATIENCE_MS, type RunningApp } from './RunningApp';

interface Deed {
  selector: string;
  /** Picks among the selector's elements. */
  text?: string;
  value?: string;
  isClick?: boolean;
}

/** A module's view or a document window, known by a piece of its address. The driver cannot reach those; the host can. */
export class OutsidePage {
  constructor(
    private readonly app: RunningApp,
    private readonly address: string,
  ) {}

  /** Waits for the element. */
  read(selector: string, text?: string) {
    return this.act({ selector, text });
  }

  async fill(selector: string, value: string): Promise<void> {
    await this.act({ selector, value });
  }

  async click(text: string): Promise<void> {
    await this.act({ selector: 'a, button', text, isClick: true });
  }

  async signIn({ login, password }: Account): Promise<void> {
    await this.fill('[name=login]', login);
    await this.fill('[name=password]', password);
    await this.click('Sign in');
  }

  private async act(deed: Deed) {
    let found: Awaited<ReturnType<OutsidePage['attempt']>>;
    const find = async () => {
      found = await this.attempt(deed);
      return found;
    };
    await expect
      .poll(find, { message: `${deed.text ?? deed.selector} at ${this.address}`, timeout: PATIENCE_MS })
      .toBeTruthy();
    return found;
  }

  private attempt(deed: Deed) {
    return this.app.inHost(
      async ({ runtime }, { address, ...deed }) => {
        const pages = runtime.windows.all().flatMap(({ views }) => views.map(({ contents }) => contents));
        const page = pages.find(({ navigation }) => navigation.url.includes(address) && !navigation.isLoading);
        // A page that is just being left gives no answer.
        return page
          ?.call(({ selector, text, value, isClick }) => {
            const all = [...document.querySelectorAll<HTMLInputElement>(selector)];
            const element = all.find(({ textContent }) => !text || textContent === text);
            if (element && value !== undefined) element.value = value;
            if (isClick) element?.click();
            return element && { value: element.value, isReadOnly: element.readOnly };
          }, deed)
          .catch(() => undefined);
      },
      { ...deed, address: this.address },
    );
  }
}
