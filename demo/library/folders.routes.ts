/*
 * Reads and changes the folder tree of a template library. `libraryOf` checks the kind and the
 * actor, finds the owner and loads the tree for both routes. A change must name the revision it is
 * based on; `applyOperation` then computes the new tree, which is stored with the next revision
 * and the id of the operation. Copied templates go back in the same answer.
 */
import { isOneOf } from '@shared/core/guards';
import { FOLDER_OPS, libraryKinds } from '@shared/library/template-folders';
import { z } from 'zod';
import { badRequest, forbidden, notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { applyOperation } from './folder-tree';
import { LibraryTemplates } from './library-templates';

/** One document for each library, owned by `<company or user>/<kind>`. */
export const LIBRARIES = 'template-folders';
/**
 * Older ids are forgotten; a retry of such an operation then fails the revision check.
 */
const REMEMBERED_OPERATIONS = 200;

const storedLibrary = z.object({
  folders: z
    .array(z.object({ id: z.string(), name: z.string(), parent_id: z.string() }))
    .default([]),
  placements: z.record(z.string(), z.string()).default({}),
  revision: z.number().default(0),
  operations: z.array(z.string()).default([]),
});

const folderOperation = z.object({
  action: z.enum(FOLDER_OPS),
  id: z.string(),
  revision: z.int(),
  parent_id: z.string().optional(),
  operation_id: z.string().min(1),
  name: z.string().optional(),
});

export const routes: RouteFamily = (parts) => {
  const { database, documents, reach } = parts;

  function libraryOf({ request, params: { kind }, caller }: Call) {
    if (!isOneOf(libraryKinds, kind)) throw notFound('Library');
    if (request.header('X-Library-Actor') !== caller.userId) throw forbidden('Another actor');
    // Phase templates are personal.
    const owner = `${kind === 'phase' ? caller.userId : reach.company(caller)}/${kind}`;
    // The remembered operation ids are split off here, so `tree` can be sent to the client as it
    // is.
    const { operations, ...tree } = storedLibrary.parse(documents.read(LIBRARIES, owner));
    return { kind, owner, operations, tree };
  }

  return [
    route('GET /api/v2/staff/template-libraries/:kind/folders', (call) =>
      json(libraryOf(call).tree),
    ),

    route('POST /api/v2/staff/template-libraries/:kind/folders', (call) => {
      const { kind, owner, operations, tree } = libraryOf(call);
      const { data: operation } = folderOperation.safeParse(call.request.json());
      if (!operation) throw badRequest('Malformed folder operation');
      // Must precede the revision check. A retry still carries the revision from before its first
      // success and would otherwise be refused as a conflict.
      if (operations.includes(operation.operation_id)) return json(tree);
      if (operation.revision !== tree.revision)
        throw new Refusal(409, 'CONFLICT', 'library_changed');
      // Made anew for each request, so `written` holds only the rows of this operation.
      const templates = new LibraryTemplates(parts, call.caller, kind);
      const changed = {
        ...database.together(() => applyOperation(tree, operation, templates)),
        revision: tree.revision + 1,
      };
      // Reached only if the operation did not throw, so a refused one neither raises the revision
      // nor uses up its id.
      documents.replace(LIBRARIES, owner, {
        ...changed,
        operations: [...operations, operation.operation_id].slice(-REMEMBERED_OPERATIONS),
      });
      const hasCopied = Object.keys(templates.written).length > 0;
      return json({ ...changed, ...(hasCopied && { rows: templates.written }) });
    }),
  ];
};
