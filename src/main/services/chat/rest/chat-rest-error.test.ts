/*
 * Checks that chatRestErrorOf finds the message and code in several body shapes, and uses the
 * fallback text with the status when the body is not JSON.
 */
import { expect, it } from 'vitest';
import { chatRestErrorOf } from './chat-rest-error';

it.each([
  [
    '{"message":"chat/last_admin_cannot_leave"}',
    'chat/last_admin_cannot_leave',
    'chat/last_admin_cannot_leave',
  ],
  ['{"error":{"message":"No","code":"FORBIDDEN"}}', 'No', 'FORBIDDEN'],
  ['{"error":"Use read/write access"}', 'Use read/write access', undefined],
  ['<html>', 'Pin message failed: 409', undefined],
])('reads %s', async (body, message, code) => {
  const error = await chatRestErrorOf(new Response(body, { status: 409 }), 'Pin message failed');
  expect([error.message, error.code, error.transient]).toEqual([message, code, false]);
});
