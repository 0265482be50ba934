/*
 * Maps an address of the application to a file below `out/`, reads it and wraps it in a response
 * with a content type and a content security policy. The address is checked before the disk is
 * touched, and a refused address gets the same 404 as a file that cannot be read. Pages made in
 * memory take the same last step, so they carry the same kind of headers.
 */
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { SchemeResponse } from '../../desktop';
import { APP_PAGES } from '../../page-address';
import { MEDIA_SOURCES } from './media-addresses';

const contentTypes: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

type Policy = Readonly<Record<string, string>>;

const strictPolicy: Policy = {
  'default-src': "'self'",
  'script-src': "'self'",
  'style-src': "'self' 'unsafe-inline'",
  'img-src': "'self' data:",
  'font-src': "'self' data:",
  'connect-src': "'self'",
  'object-src': "'none'",
  'frame-src': "'none'",
  'frame-ancestors': "'none'",
  'form-action': "'none'",
  'base-uri': "'none'",
};

/** What a page may load. The sign-in page has no use for media or frames. */
const policies: Readonly<Record<string, Policy>> = {
  [APP_PAGES['sign-in']]: strictPolicy,
  [APP_PAGES.window]: {
    ...strictPolicy,
    'img-src': `'self' data: blob: ${MEDIA_SOURCES}`,
    'media-src': `'self' data: blob: ${MEDIA_SOURCES}`,
    'connect-src': `'self' data: blob: ${MEDIA_SOURCES}`,
    'frame-src': `blob: ${MEDIA_SOURCES}`,
    'worker-src': "'self' blob:",
  },
};

/**
 * The first path segment of each page: for a page `a/b.html`, everything below `a` may be served.
 */
const folders = new Set(Object.values(APP_PAGES).map((page) => page.split('/', 1)[0]));

/** The file below `out/` that an address of the application's origin names, if it may. */
function pageFile(address: string): string | null {
  let path: string;
  try {
    // Throws on an invalid address or a broken escape such as `%E0%A4`; both count as not found.
    path = decodeURIComponent(new URL(address).pathname).slice(1);
  } catch {
    return null;
  }
  // Split after decoding, so escaped separators count too: `a/..%2Fb` becomes `a`, `..`, `b` and
  // is refused. Empty steps rule out doubled and trailing slashes, and the pattern rules out
  // backslashes, drive letters or streams, and NUL.
  const steps = path.split('/');
  const plain = steps.every((step) => step !== '' && step !== '..' && !/[\\:\0]/.test(step));
  return plain && folders.has(steps[0]) ? path : null;
}

/** Serves the packaged pages; nothing outside their folders can be reached. */
export async function pageFileResponse(root: string, address: string): Promise<SchemeResponse> {
  const file = pageFile(address);
  // An empty file still yields a buffer, which is truthy, so it is served with status 200.
  const body = file && (await readFile(join(root, 'out', ...file.split('/'))).catch(() => null));
  if (!file || !body) return { status: 404, headers: {}, body: null };
  // Scripts, styles and other files without a policy of their own pass undefined here and so get
  // the strict one.
  return fileResponse(body, extname(file), policies[file]);
}

/** A page that the desktop makes itself. */
export const htmlResponse = (html: string) => fileResponse(Buffer.from(html), '.html');

/**
 * With `nosniff` the browser does not guess a type, so a new kind of file needs its extension in
 * `contentTypes`.
 */
function fileResponse(body: Buffer, type: string, policy = strictPolicy): SchemeResponse {
  return {
    status: 200,
    headers: {
      'Content-Type': contentTypes[type] ?? 'application/octet-stream',
      'Content-Security-Policy': Object.entries(policy)
        .map(([directive, sources]) => `${directive} ${sources}`)
        .join('; '),
      'X-Content-Type-Options': 'nosniff',
    },
    body,
  };
}
