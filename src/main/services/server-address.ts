import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { ApiEndpoint } from '@shared/sdk/schema/endpoints';

/** The coaching server's address, without a trailing slash. */
export const API_BASE_URL = (process.env.QUORVANDEL_API_URL || BRAND_CONFIG.apiBaseUrl).replace(
  /\/$/,
  '',
);

/** What would end a path segment, or be dropped from it by the URL parser. */
const UNSAFE_IN_SEGMENT = /[/\\?#\s\p{Cc}]/gu;

/** The URL parser resolves "." and ".." even when their dots are percent-encoded. */
const DOT_SEGMENT = /^(?:\.|%2e){1,2}$/i;

/** Leaves `%` alone, so a value that the caller has already encoded isn't encoded twice. */
function pathSegment(value: string): string {
  if (DOT_SEGMENT.test(value)) return value.replace(/\.|%2e/gi, '%252E');
  return value.replace(UNSAFE_IN_SEGMENT, encodeURIComponent);
}

/** Fills the `:name` placeholders that have a value. No value can lead to another route. */
export function resolveEndpoint(
  endpoint: Pick<ApiEndpoint, 'path'>,
  params: Readonly<Record<string, string | number>> = {},
): string {
  return endpoint.path.replace(/:(\w+)/g, (placeholder, name: string) =>
    Object.hasOwn(params, name) ? pathSegment(String(params[name])) : placeholder,
  );
}
