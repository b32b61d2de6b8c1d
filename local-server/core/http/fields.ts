import { z } from 'zod';
import { harmlessText } from '../../../app/shared/harmlessText';
import { plainName } from '../../../app/shared/plainName';
import { checked } from './answers';

export const Id = z.string().min(1).max(100);

/** Of a person, a group, a file or a document: kept as it will be read. */
export const PlainName = z.string().overwrite(plainName);

/** No client need be able to draw more. What comes enciphered says nothing. */
export const DrawableText = z.string().refine((text) => harmlessText(text) === text, 'Too many marks in a row');

export const Switch = z.literal([0, 1]);

/** A whole number in an address or a form, where everything is text. */
export const WholeNumber = z.union([
  z.int(),
  z
    .string()
    .regex(/^\d{1,15}$/)
    .transform(Number),
]);

/** "a,b," or the same name several times. */
export const IdList = z
  .union([z.string(), z.array(z.string())])
  .transform((given) => [given].flat().flatMap((text) => text.split(',').filter(Boolean)))
  .default([]);

const PageNumber = WholeNumber.pipe(z.number().max(1_000_000)).transform((page) => Math.max(page, 1));

export function pageSize(usual: number) {
  return WholeNumber.pipe(z.number().min(1).max(10_000)).default(usual);
}

/** The fields `page`, from 1, and `size` of a query. */
export function paging(usualSize: number) {
  return { page: PageNumber.default(1), size: pageSize(usualSize) };
}

/** The values for "LIMIT ? OFFSET ?". */
export function limitsOf(page: number | string, size: number): [limit: number, offset: number] {
  return [size, (checked(PageNumber, page) - 1) * size];
}

/** The fields of a query or a form as an object that a schema can check. */
export function fieldsOf(entries: URLSearchParams | FormData): Record<string, unknown> {
  return Object.fromEntries(
    [...entries.keys()].map((name) => {
      const values = entries.getAll(name);
      return [name, values.length > 1 ? values : values[0]];
    }),
  );
}
