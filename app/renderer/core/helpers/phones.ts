/**
 * Formats phone numbers by masks: the digits alone choose a form, and then fill its places from
 * left to right. The forms are tried in order, so the one for 7 must stand before the one whose
 * empty prefix fits any number. Both need at least 11 digits.
 */
interface PhoneForm {
  /** A mask in which "#" stands for a digit. */
  form: string;
  template: { prefix: string; postfix: RegExp; lengthTrigger: number };
  desc: string;
}

const PHONE_FORMS: readonly PhoneForm[] = [
  { form: '+7 (###) ###-##-##', template: { prefix: '7', postfix: /\d/, lengthTrigger: 11 }, desc: 'RU' },
  { form: '# (###) ###-##-##', template: { prefix: '', postfix: /\d/, lengthTrigger: 11 }, desc: 'RU' },
];

function digitsOf(phone: string): string {
  return phone.replace(/\D/g, '');
}

function findForm(digits: string): PhoneForm | undefined {
  return PHONE_FORMS.find(
    ({ template }) => digits.length >= template.lengthTrigger && digits.startsWith(template.prefix),
  );
}

/** The number's form, or the very text that was given when it has none. */
export function validateCityPhone(phone: string): PhoneForm | string {
  return findForm(digitsOf(phone)) ?? phone;
}

export function formatPhoneNumber(phone: string | null | undefined, maxLength = 25): string | null {
  if (!phone) return null;
  const digits = digitsOf(phone);
  const found = findForm(digits);
  if (!found) return phone;

  // The prefix is already written in the mask, so its digits must not fill places again.
  const unplaced = [...digits.slice(found.template.prefix.length)];
  const formatted = found.form.replace(/#/g, () => unplaced.shift() ?? '');
  // Digits left over mean that the mask is too short, and the typed text is shown instead.
  return unplaced.length ? phone.slice(0, maxLength) : formatted;
}
