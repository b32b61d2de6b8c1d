// Host services that are not built yet. Each holds its identifier, and its place in the start order, and does
// nothing. To build one, move it to a folder of its own and point `bindServices` at it.
import { injectable } from '../shell/container';

/** Answers nothing, so whoever asks the window factory for it gets a failure. */
@injectable()
export class SuperAppLoadingView {
  async create(): Promise<undefined> {}
}

@injectable()
export class SuperAppFactory {}
