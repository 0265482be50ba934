/*
 * Serves analytics presets from three sources joined into one list: the fixed ones in code, those
 * stored under the caller's company and those stored under the caller's user id. Reads look a
 * preset up in the joined list, while changes go through `edit`, which uses the preset's scope to
 * decide who may write and which stored list is rewritten. The role check is exported for the
 * other analytics routes.
 */
import { randomUUID } from 'node:crypto';
import {
  type AnalyticsPreset,
  analyticsPresetSchema,
  createPresetSchema,
  updatePresetSchema,
} from '@shared/analytics/analytics-jobs';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { z } from 'zod';
import { parsedBody } from '../http/parsed-body';
import { forbidden, notFound } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily } from '../route-family';
import { SYSTEM_PRESETS } from './system-presets';

const DOCUMENT = 'analytics-presets';

export function assertStaff({ roles }: Caller): void {
  if (!hasStaffRole(roles)) throw forbidden('Analytics are for staff');
}

/** The system's presets, the company's, and each trainer's own. */
export const routes: RouteFamily = ({ documents, reach }) => {
  // A company id and a user id serve alike as `owner`, and an owner with no presets stored gets an
  // empty list. A single stored preset that breaks the schema makes the whole read throw.
  const stored = (owner: string) =>
    z.array(analyticsPresetSchema).parse(documents.read(DOCUMENT, owner).presets ?? []);

  function presetsOf(caller: Caller): AnalyticsPreset[] {
    assertStaff(caller);
    return [...SYSTEM_PRESETS, ...stored(reach.company(caller)), ...stored(caller.userId)];
  }

  function presetOf(caller: Caller, id: string | undefined): AnalyticsPreset {
    const preset = presetsOf(caller).find((each) => each.id === id);
    if (!preset) throw notFound('Preset');
    return preset;
  }

  function edit(
    caller: Caller,
    { scope }: AnalyticsPreset,
    change: (presets: AnalyticsPreset[]) => AnalyticsPreset[],
  ): void {
    // Creating a preset gets here without passing `presetsOf`, so the role has to be checked here
    // as well.
    assertStaff(caller);
    const leads = caller.roles.some((role) => role === 'owner' || role === 'manager');
    if (scope === 'system' || (scope === 'company' && !leads)) {
      throw forbidden(`You may not change ${scope} presets`);
    }
    // `change` sees only this owner's list, and what it returns replaces that list as a whole.
    const owner = scope === 'company' ? reach.company(caller) : caller.userId;
    documents.replace(DOCUMENT, owner, { presets: change(stored(owner)) });
  }

  return [
    route('GET /api/v1/analytics/presets', ({ caller }) => json({ presets: presetsOf(caller) })),

    route('POST /api/v1/analytics/presets', ({ request, caller }) => {
      const { scope = 'trainer', ...input } = parsedBody(request, createPresetSchema);
      // `id` comes last, so that no field of the input can take its place.
      const preset = { ...input, scope, id: randomUUID() };
      edit(caller, preset, (presets) => [...presets, preset]);
      return json(preset, 201);
    }),

    route('PUT /api/v1/analytics/presets/:id', ({ request, params, caller }) => {
      const preset = {
        ...presetOf(caller, params.id),
        ...parsedBody(request, updatePresetSchema),
      };
      // Mapping instead of removing and appending keeps the preset at its position in the list.
      edit(caller, preset, (presets) =>
        presets.map((each) => (each.id === preset.id ? preset : each)),
      );
      return json(preset);
    }),

    route('DELETE /api/v1/analytics/presets/:id', ({ params, caller }) => {
      const preset = presetOf(caller, params.id);
      edit(caller, preset, (presets) => presets.filter(({ id }) => id !== preset.id));
      return noContent;
    }),
  ];
};
