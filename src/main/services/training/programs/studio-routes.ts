/** The studio's server routes. Writes go through the command queue; reads and dry runs don't. */

import { serverList } from '@shared/core/lenient';
import {
  type StudioInput,
  studioChangePreviewSchema,
  studioDecisionSchema,
  studioInstanceSchema,
  studioTemplateSchema,
} from '@shared/programs/studio-protocol';
import { type ZodType, z } from 'zod';
import { authedFetchV2 } from '../../sdk/authed-fetch';
import { studioCommands } from './studio-commands';
import { assertBounded, idPath, instancesPath, templatesPath } from './studio-scope';

/**
 * Awaits the request first, so its own rejection passes through unchanged, and only a body that
 * doesn't fit the schema becomes the general error. Callers get the parsed data, not the raw body:
 * a key that a `z.object` here doesn't name is dropped.
 */
async function expecting<T>(schema: ZodType<T>, response: Promise<unknown>): Promise<T> {
  const { success, data } = schema.safeParse(await response);
  if (!success) throw new Error('Unexpected response from the server');
  return data;
}

/**
 * The body is the very string that was measured. An oversized input throws before any request is
 * made, and `mayRepeat` is given because a dry run goes round the command queue.
 */
const dryRun = (path: string, input: unknown) =>
  authedFetchV2(path, { method: 'POST', body: assertBounded(input) }, { mayRepeat: true });

/**
 * The scope is checked once, here, and the path built from it serves all the returned methods.
 * Call this again after a change of account instead of keeping the result.
 */
export function studioLibrary(scope: string) {
  const base = templatesPath(scope);
  const write = (method: 'POST' | 'PUT', path: string, input: { operation_id: string }) =>
    expecting(
      z.object({ template: studioTemplateSchema }),
      studioCommands.command(scope, `${base}/${path}`, method, input),
    );
  return {
    async list() {
      const page = z.object({ templates: serverList(studioTemplateSchema) });
      return (await expecting(page, authedFetchV2(base))).templates;
    },
    // The id in the route comes from the source itself, so path and body can't name different
    // templates.
    save: (input: StudioInput<'save'>) => write('PUT', idPath(input.source.id), input),
    publishTemplate: (input: StudioInput<'templateAction'>) =>
      write('POST', `${idPath(input.template_id)}/publish`, input),
    archiveTemplate: (input: StudioInput<'templateAction'>) =>
      write('POST', `${idPath(input.template_id)}/archive`, input),
    /** The server leaves out empty lists, so the page takes from the snapshot what is there. */
    simulate: (input: StudioInput<'simulate'>) =>
      expecting(z.object({ snapshot: z.looseObject({}) }), dryRun(`${base}/simulate`, input)),
  };
}

export function studioAssignments(scope: string, contractId: string | null) {
  const base = instancesPath(scope, contractId);
  // With the personal scope, an instance id and `/preview` this gives
  // `/personal/program-instances/<id>/preview`. An id that isn't a UUID throws before anything is
  // sent.
  const at = (instanceId: string, below = '') => `${base}/${idPath(instanceId)}${below}`;
  const write = (method: 'POST' | 'PUT', path: string, input: { operation_id: string }) =>
    expecting(
      z.object({ instance: studioInstanceSchema }),
      studioCommands.command(scope, path, method, input),
    );
  return {
    // Keeps the `instances` wrapper in its result, whereas `decisions` below returns the bare
    // list.
    instances: () =>
      expecting(z.object({ instances: serverList(studioInstanceSchema) }), authedFetchV2(base)),
    // Posts to the collection, as there is no instance to name in the route yet.
    assign: (input: StudioInput<'assign'>) => write('POST', base, input),
    updateInstance: (input: StudioInput<'updateInstance'>) =>
      write('PUT', at(input.instance_id), input),
    previewInstance: (input: StudioInput<'previewInstance'>) =>
      expecting(studioChangePreviewSchema, dryRun(at(input.instance_id, '/preview'), input)),
    publishInstance: (input: StudioInput<'publishInstance'>) =>
      write('POST', at(input.instance_id, '/publish'), input),
    async decisions(instanceId: string) {
      const page = z.object({ decisions: serverList(studioDecisionSchema) });
      return (await expecting(page, authedFetchV2(at(instanceId, '/decisions')))).decisions;
    },
    // Both ids become part of the route, so each is checked on its own.
    reviewDecision: (input: StudioInput<'reviewDecision'>) =>
      write('POST', at(input.instance_id, `/decisions/${idPath(input.decision_id)}`), input),
  };
}
