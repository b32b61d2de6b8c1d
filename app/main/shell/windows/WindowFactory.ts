/*
 * Translates a token into a built window, external content or view. The constructor files the
 * injected wrappers under their tokens in three maps, and the public methods look a token up in
 * one of them and run the wrapper's create(). An unknown token ends in a rejected promise.
 */
import { ExternalWindow, View, Window } from '../../../shared/records';
import { inject, injectable, TYPES } from '../container';
import { loggable } from '../logging/loggable';
import type { ContentWrapper, ExternalContent, ViewWrapper, WindowWrapper } from './wrappers';

/**
 * Shared by all three maps; the kind serves the error message alone.
 */
async function createFrom<Made>(
  mapping: Map<string, { create(): Promise<Made | undefined> }>,
  kind: string,
  token: string,
): Promise<Made> {
  // For an unknown token the optional chain gives undefined, which passes through await and
  // reaches the check below.
  const made = await mapping.get(token)?.create();
  // A wrapper whose create() answers undefined ends here too, with the same message.
  if (!made) throw new Error(`No ${kind} wrapper found for token "${token}"`);
  return made;
}

/** Knows which wrapper builds which token. Tokens are plain text, as pages send them. */
@injectable()
export class WindowFactory {
  /**
   * The same wrapper object serves every call for its token, so a later create() may overwrite its
   * window field, as the splash and troubleshooting wrappers do. Callers should take the window
   * out at once.
   */
  private readonly windowMapping = new Map<string, WindowWrapper>();
  private readonly externalWindowMapping = new Map<string, ContentWrapper>();
  private readonly viewMapping = new Map<string, ViewWrapper>();

  constructor(
    @inject(TYPES.MainWindow) main: WindowWrapper,
    @inject(TYPES.MediaTroubleshootingWindow) troubleshooting: WindowWrapper,
    @inject(TYPES.SplashWindow) splash: WindowWrapper,
    @inject(TYPES.SignInByNerloExternalWindow) signIn: ContentWrapper,
    @inject(TYPES.DefaultExternalWindow) external: ContentWrapper,
    @inject(TYPES.SuperAppLoadingView) loader: ViewWrapper,
  ) {
    this.windowMapping
      .set(Window.Main, main)
      .set(Window.Splash, splash)
      .set(Window.MediaTroubleshooting, troubleshooting);
    this.externalWindowMapping.set(ExternalWindow.SignInByNerlo, signIn).set(ExternalWindow.Default, external);
    this.viewMapping.set(View.SuperAppLoading, loader);
  }

  @loggable({ withArguments: true })
  createWindow(token: string): Promise<WindowWrapper> {
    return createFrom(this.windowMapping, 'window', token);
  }

  @loggable({ withArguments: true })
  createExternalWindow(token: string): Promise<ExternalContent> {
    return createFrom(this.externalWindowMapping, 'external window', token);
  }

  @loggable({ withArguments: true })
  createView(token: string): Promise<ViewWrapper> {
    return createFrom(this.viewMapping, 'view', token);
  }
}
