import type Backbone from 'backbone';
import { injector } from '../injector';

interface ValidationRule {
  /** White space alone counts as missing. */
  required?: boolean;
  minLength?: number;
  maxLength?: number;
  /** The dictionary key of what the user is told. */
  messageKey?: string;
}

export type ValidationRules = Readonly<Record<string, ValidationRule>>;

/** The message for each attribute that breaks its rule. */
type ValidationErrors = Record<string, string>;

declare module 'backbone' {
  interface ModelBase {
    validation?: ValidationRules;
  }
}

function obeys(value: unknown, { required, minLength = 0, maxLength = Infinity }: ValidationRule): boolean {
  const text = String(value ?? '');
  if (text.trim() === '') return !required;
  return text.length >= minLength && text.length <= maxLength;
}

/** Lets a model declare `validation` rules, which the framework then checks in `isValid` and before every `save`. */
export const validationMixin = {
  validate(this: Backbone.Model, attributes: Record<string, unknown> = this.attributes): ValidationErrors | undefined {
    const broken = Object.entries(this.validation ?? {}).filter(([name, rule]) => !obeys(attributes[name], rule));
    if (broken.length === 0) return undefined;

    const texts = injector.get('localization.manager');
    const errors = Object.fromEntries(
      broken.map(([name, { messageKey = 'incorrect-data-entered' }]) => [name, texts.get(messageKey)]),
    );
    this.trigger('validated:invalid', this, errors);
    return errors;
  },
};
