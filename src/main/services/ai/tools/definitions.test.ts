/*
 * Checks the published tool definitions as a whole: the brand in their texts, the strictness of
 * their inputs and the read-only hint.
 */
import { expect, it } from 'vitest';
import { aiToolDefinitions } from './definitions';

const definitions = aiToolDefinitions('Tallowbrink');

it('names only the given brand', () => {
  expect(JSON.stringify(definitions)).toContain('Tallowbrink');
  expect(JSON.stringify(definitions)).not.toMatch(/quorvandel/i);
});

it('publishes strict inputs, and marks all that neither prepare nor apply as read-only', () => {
  for (const { name, inputSchema, annotations } of definitions) {
    expect(inputSchema, name).toMatchObject({ type: 'object', additionalProperties: false });
    // The name decides: qv_request_apply must not be marked read-only, qv_close_client must be.
    expect(annotations.readOnlyHint, name).toBe(!/prepare|apply/.test(name));
  }
});
