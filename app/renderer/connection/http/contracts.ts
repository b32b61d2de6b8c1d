import { AxiosHeaders, type AxiosResponse } from 'axios';
import * as z from 'zod/mini';
import { maskSecrets } from '../../../shared/logging';
import { log } from '../../core/logging';
import { loggable } from '../logging';
import { ApiValidationError } from './errors';

/** A step for a request's promise: the response with its `data` parsed by the schema. */
export function responseContract<Schema extends z.core.$ZodType>(schema: Schema) {
  return (response: AxiosResponse<unknown>): AxiosResponse<z.output<Schema>> => {
    const result = z.safeParse(schema, response.data);
    if (result.success) return { ...response, data: result.data };
    const { issues } = result.error;
    log.error(
      `[Validation] Error validating response from ${maskSecrets(response.config.url ?? '')}:`,
      loggable(issues),
    );
    throw new ApiValidationError(response.config, response.request, response, issues);
  };
}

export function requestContract<Schema extends z.core.$ZodType>(schema: Schema, data: unknown): z.output<Schema> {
  const result = z.safeParse(schema, data);
  if (result.success) return result.data;
  log.error('[Validation] Error validating request data:', loggable(result.error.issues));
  throw new ApiValidationError({ headers: new AxiosHeaders() }, undefined, undefined, result.error.issues);
}
