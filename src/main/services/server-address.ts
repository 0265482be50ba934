import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { ApiEndpoint } from '@shared/sdk/generated/endpoints';

/** The coaching server's address, without a trailing slash. */
export const API_BASE_URL = (process.env.QUORVANDEL_API_URL || BRAND_CONFIG.apiBaseUrl).replace(
  /\/$/,
  '',
);

/** Fills `:name` placeholders. Values stand as given: encode free text before. */
export function resolveEndpoint(
  endpoint: Pick<ApiEndpoint, 'path'>,
  params: Readonly<Record<string, string | number>> = {},
): string {
  return Object.entries(params).reduce(
    (path, [name, value]) => path.replaceAll(`:${name}`, () => String(value)),
    endpoint.path,
  );
}
