import { tell } from '../../core/alerts';

/** Something went wrong, and another try may help. */
export function showFailure(): void {
  void tell();
}
