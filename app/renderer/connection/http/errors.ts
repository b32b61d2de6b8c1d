import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import type * as z from 'zod/mini';

export class ForbiddenError extends Error {
  override readonly name = 'ForbiddenError';
}

/** Its `response` still holds the unchecked body, for callers that fall back on a lenient reading. */
export class ApiValidationError extends AxiosError {
  static readonly ERROR_BAD_VALIDATION = 'ERROR_BAD_VALIDATION';

  constructor(
    config: InternalAxiosRequestConfig,
    request: unknown,
    response: AxiosResponse | undefined,
    readonly errors: z.core.$ZodIssue[],
  ) {
    super(
      'The provided data does not meet the required criteria.',
      ApiValidationError.ERROR_BAD_VALIDATION,
      config,
      request,
      response,
    );
  }
}
