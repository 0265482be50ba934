import { expect, it } from 'vitest';
import { parseErrorBody } from './contracts-api-error';

it.each([
  [
    { error: { code: 'A', message: 'a', details: { x: 1 } }, error_code: 'B', other: 2 },
    { code: 'A', message: 'a', details: { x: 1 } },
  ],
  [
    { error_code: 'B', message: 'b', decision: { y: 1 }, error: 'text' },
    { code: 'B', message: 'b', details: { y: 1 } },
  ],
  [
    { message: 'c', retry_at: 5 },
    { message: 'c', details: { retry_at: 5 } },
  ],
  [{ message: '' }, { message: 'API 502: {"message":""}', details: undefined }],
  ['<html>', { message: 'API 502: <html>', code: undefined }],
])('reads the error body %j', (body, read) => {
  const raw = typeof body === 'string' ? body : JSON.stringify(body);
  expect(parseErrorBody(502, raw)).toMatchObject({ status: 502, ...read });
});
