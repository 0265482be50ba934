/*
 * Lists the catalogue programs that an owner has adopted and adopts new ones, under each of the
 * owner paths. An adoption finds the template and compiles it, then hands a synchronous step to
 * `once`, which writes the table rows and the shelf record. The only awaited work comes before
 * `once`, so no other request can run between its look for an earlier response and the writes.
 */
import { compileAdoption, programAdoptionInputSchema } from '@shared/programs/program-adoption';
import { findProgramTemplate } from '@shared/programs/program-catalog';
import type { ProgramInstance } from '@shared/programs/program-snapshot';
import { ProgramTemplateError } from '@shared/programs/template-checks';
import { parsedBody } from '../http/parsed-body';
import { Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { OWNER_PATHS, ownerKey, type ProgramOwner, programOwner } from './program-owner';
import { once, Shelf } from './program-state';
import { writeProgram } from './write-program';

const PAGE_SIZE = 20;

/**
 * A template error becomes a 422 with the compiler's own code and text; anything else is rethrown
 * as it came. It returns `never`, so the `catch` leaves the snapshot's type alone.
 */
function unprocessable(error: unknown): never {
  throw error instanceof ProgramTemplateError ? new Refusal(422, error.code, error.message) : error;
}

/** Catalogue programs, compiled from the request alone with the workstation's own compiler. */
export const routes: RouteFamily = ({ database, documents, reach }) => {
  const programsOf = (owner: ProgramOwner) =>
    new Shelf<ProgramInstance>(documents, 'programs', ownerKey(owner));

  return OWNER_PATHS.flatMap((base) => [
    route(`GET /${base}/programs`, (call) => {
      const programs = programsOf(programOwner(reach, call)).all();
      // The cursor is an offset written as text, and a missing or non-numeric one starts at 0.
      // With 45 programs, cursor 20 gives rows 20 to 39 and next cursor 40; cursor 40 gives the
      // last five and null.
      const start = Number(call.request.query.get('cursor')) || 0;
      const end = start + PAGE_SIZE;
      const next_cursor = end < programs.length ? String(end) : null;
      return json({ rows: programs.slice(start, end), next_cursor });
    }),

    route(`POST /${base}/programs`, async (call) => {
      const owner = programOwner(reach, call);
      const request = parsedBody(call.request, programAdoptionInputSchema);
      const template = findProgramTemplate(request.template_id, request.content_version);
      if (!template) throw new Refusal(422, 'template_unavailable', 'Unknown program version');
      const exercises = database.find('exercises').map((row) => ({ ...row, id: String(row.id) }));
      const snapshot = await compileAdoption(template, request, exercises, owner.company_id).catch(
        unprocessable,
      );
      const adopt = () => {
        // `once` answers a true repeat by the same caller before this runs, so a phase id already
        // in the table is a clash. It is refused ahead of the first write.
        if (snapshot.phases.some(({ id }) => database.get('phases', id))) {
          throw new Refusal(409, 'operation_conflict', 'The operation id is taken');
        }
        const program = {
          id: request.operation_id,
          ...owner,
          created_by: call.caller.userId,
          snapshot,
        };
        writeProgram(database, { ...program, created_at: database.clock.stamp() });
        // Later than every row: the workstation dates its waiting edits just after this.
        return {
          program: programsOf(owner).put({ ...program, created_at: database.clock.stamp() }),
        };
      };
      return json(once(documents, call, request.operation_id, adopt));
    }),
  ]);
};
