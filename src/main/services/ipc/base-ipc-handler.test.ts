import { describe, expect, it } from 'vitest';
import { parseErrorBody } from '../sdk/contracts-api-error';
import { BaseIpcHandler } from './base-ipc-handler';

class Handler extends BaseIpcHandler {
  registerHandlers(): void {}
  run = (operation: () => Promise<unknown>) => this.executeHandler(operation, 'Plan dictation');
}

const handler = new Handler(null, null);
const failing = (failure: unknown) =>
  handler.run(async () => {
    throw failure;
  });

describe('the envelope', () => {
  it('carries the result of the operation', async () => {
    expect(await handler.run(async () => [1])).toEqual({ success: true, data: [1] });
  });

  const ring: { self?: unknown } = {};
  ring.self = ring;

  it.each([
    ['a text', 'too long', { error: 'Plan dictation: too long' }],
    [
      'a coded failure',
      { message: 'no', code: 'LIMIT', status: 429, details: { left: 0 }, retryAfterMs: 5 },
      { error: 'Plan dictation: no', code: 'LIMIT', status: 429, details: { left: 0 } },
    ],
    ['malformed codes', { message: 'no', code: 7, status: '429' }, { error: 'Plan dictation: no' }],
    ['a record without message', { left: 0 }, { error: 'Plan dictation: {"left":0}' }],
    ['a value without words', ring, { error: 'Plan dictation: [object Object]' }],
    ['nothing', undefined, { error: 'Plan dictation: undefined' }],
  ])('tells of %s', async (_case, failure, told) => {
    expect(await failing(failure)).toEqual({ success: false, ...told });
  });
});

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
