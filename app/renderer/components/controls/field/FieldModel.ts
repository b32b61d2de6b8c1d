import { ControlModel } from '../../view';

interface FieldAttributes {
  name?: string;
  autocomplete?: string;
  value?: string | null;
  placeholder?: string;
  readonly?: boolean;
  description?: string;
  fillByDefault?(): string;
  /** The owner's rule: the message for a text that breaks it, nothing for a good one. */
  findError?(text: string): string | undefined;
}

export class FieldModel extends ControlModel<FieldAttributes> {
  /** Takes the trimmed text, not the attributes that the framework would pass when saving: a field is never saved. */
  validate(text: unknown): { value: string; errorMessage: string } {
    const value = String(text);
    return { value, errorMessage: this.get('findError')?.(value) ?? '' };
  }

  getDefaultValue(): string {
    return this.get('fillByDefault')?.() ?? '';
  }

  toJSON() {
    const { name, autocomplete, placeholder, readonly, value, description, fillByDefault } = this.attributes;
    const hasFillByDefault = typeof fillByDefault === 'function';
    return { name, autocomplete, placeholder, readonly, value, description, hasFillByDefault };
  }
}
