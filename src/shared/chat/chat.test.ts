/*
 * Puts the rules that chat code shares through tables of cases: which status may replace another,
 * which kind a stored type stands for, which bodies are mere placeholders, and what a set-video
 * reference must hold. Each case calls one function with literal input and compares the result, so
 * no test depends on another.
 */
import { describe, expect, it } from 'vitest';
import { chatStatusApplies } from './catalog';
import {
  CHAT_UPLOAD_MIME_BY_EXTENSION,
  chatMediaKindOf,
  chatUploadExtensionsForKind,
  isChatLegacyMediaCaption,
} from './media';
import { parseSetVideoReference } from './set-video-reference';

// A status without a rank counts as -1, below 'sending' at 0. So 'sending' replaces 'failed',
// while 'constructor' over 'failed' compares -1 with -1 and is refused.
it.each([
  ['sending', 'read', true],
  ['read', 'delivered', false],
  ['sent', 'sent', false],
  ['sending', 'failed', true],
  ['sent', 'failed', false],
  [null, 'failed', true],
  ['failed', 'sending', true],
  [undefined, 'sending', true],
  ['failed', 'constructor', false],
  [null, null, false],
])('over the status %s, %s applies: %s', (current, next, applies) =>
  expect(chatStatusApplies(current, next)).toBe(applies),
);

describe('attachments', () => {
  it.each([
    [' AUDIO ', 'audio'],
    ['Video/MP4', 'video'],
    ['file', 'document'],
    [null, 'document'],
    [CHAT_UPLOAD_MIME_BY_EXTENSION.get('weba'), 'audio'],
  ])('%s is of the kind %s', (type, kind) => expect(chatMediaKindOf(type)).toBe(kind));

  it('offers the extensions of one kind', () =>
    expect(chatUploadExtensionsForKind('video')).toEqual(['mp4', 'mov', 'webm']));

  it.each(['', '   ', '[media]', '📎 image/jpeg', '🎤 Voice message', '[img:abc123]'])(
    '"%s" is a placeholder',
    (body) => expect(isChatLegacyMediaCaption(body)).toBe(true),
  );

  it.each(['Voice message', '📎 here is your plan', '🎤 karaoke tonight?', 'see [media]'])(
    '"%s" is a real message',
    (body) => expect(isChatLegacyMediaCaption(body)).toBe(false),
  );
});

describe('a set-video reference', () => {
  const id = '00000000-0000-0000-0000-000000000001';
  const ids = { client_id: id, session_id: id, session_exercise_id: id, set_id: id, media_id: id };

  // A bad caption is dropped and a bad id rejects the whole reference. `toEqual` ignores keys that
  // are undefined, so the second row matches the bare `ids`.
  it.each([
    [JSON.stringify({ ...ids, set_number: 2 }), { ...ids, set_number: 2 }],
    [{ ...ids, exercise_id: null, set_number: 0, session_name: 7, url: 'x' }, ids],
    [{ ...ids, exercise_id: 'squat' }, null],
    [{ ...ids, media_id: '../x' }, null],
    ['{', null],
  ])('is read from %j', (value, reference) =>
    expect(parseSetVideoReference(value)).toEqual(reference),
  );
});
