import Backbone from 'backbone';
import { AUTH_MAX_ATTEMPTS } from '../../core/consts';

export interface GuestData {
  email: string | null;
  name: string | null;
}

interface Attributes {
  remainingAttemptsNumber: number;
  isResendCodeLocked: boolean;
  externalUserData: GuestData;
}

/** What outlives a change of tab. The forms write it; the frame runs the countdowns that follow from it. */
export class GeneralAuthState extends Backbone.Model<Attributes> {
  defaults(): Attributes {
    return {
      remainingAttemptsNumber: AUTH_MAX_ATTEMPTS,
      isResendCodeLocked: false,
      externalUserData: { email: null, name: null },
    };
  }

  get remainingAttemptsNumber(): number {
    return this.get('remainingAttemptsNumber') ?? 0;
  }

  countFailedAttempt(): void {
    this.set('remainingAttemptsNumber', this.remainingAttemptsNumber - 1);
  }
}
