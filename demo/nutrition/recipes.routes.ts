/*
 * Lets staff manage their company's recipes and give clients recipes of their own, and feeds the
 * personal ones to staff through clientFeed. Bodies pass through fieldsOf, which picks out the
 * permitted columns, while ids and names have their own checks. Changing, publishing and deleting
 * go through editable, which asks for the right to edit and then for a row within the caller's
 * reach.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { boolean, nonEmptyText } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { clientFeed } from '../sync/client-feed';

const TABLE = 'company_recipes';
/**
 * Only these columns are copied from a body. Owner, company and publication are absent, so sending
 * them has no effect.
 */
const FIELDS = ['description', 'category', 'difficulty', 'data'];
/**
 * Fills what a new recipe leaves out. The PATCH must not use it, or every field missing from the
 * body would be written back to its blank value.
 */
const BLANK = { description: null, category: 'other', difficulty: null, data: {} };

/** A null changes nothing; only the `clear_` flags empty a field. */
const fieldsOf = (body: UnknownRecord): UnknownRecord => ({
  ...Object.fromEntries(
    FIELDS.flatMap((name) => ((body[name] ?? null) === null ? [] : [[name, body[name]]])),
  ),
  ...(body.clear_description === true && { description: null }),
  ...(body.clear_difficulty === true && { difficulty: null }),
});

/** The company's recipes, and the copies and own recipes that clients keep. */
export const routes: RouteFamily = (parts) => {
  const { database, reach } = parts;
  const recipesOf = (company: unknown) => database.find(TABLE, (row) => row.company_id === company);

  // Returns the trimmed name, or refuses with 409 if another recipe of the same company has it in
  // any capitalisation. The recipe's own id is exempt, so 'Linsencurry' can be renamed to
  // 'LINSENCURRY'.
  function freeName(body: UnknownRecord, company: unknown, id: unknown): string {
    const name = nonEmptyText(body, 'name').trim();
    const isTaken = recipesOf(company).some(
      (row) => row.id !== id && String(row.name).toLowerCase() === name.toLowerCase(),
    );
    if (isTaken) throw new Refusal(409, 'RECIPE_NAME_TAKEN', 'A recipe of this name exists');
    return name;
  }

  // The id is chosen by the client. The PATCH writes to an existing row by its id through the same
  // database.write, so without this check a creation could change a recipe that is already there.
  function newId(body: UnknownRecord, table: typeof TABLE | 'personal_recipes'): string {
    const id = nonEmptyText(body, 'id');
    if (database.get(table, id)) throw new Refusal(409, 'CONFLICT', 'This id is in use');
    return id;
  }

  // Returns the stored row, and callers take the id from it and not from the path.
  function editable({ params, caller }: Call) {
    reach.assert(caller, 'edit', TABLE);
    return reach.row(caller, TABLE, params.id);
  }

  return [
    route('GET /api/v2/staff/company-recipes', ({ caller }) =>
      json(recipesOf(reach.company(caller))),
    ),

    route('POST /api/v2/staff/company-recipes', ({ request, caller }) => {
      reach.assert(caller, 'create', TABLE);
      const body = request.json();
      const company_id = reach.company(caller);
      const id = newId(body, TABLE);
      const recipe = { ...BLANK, ...fieldsOf(body), id, name: freeName(body, company_id, id) };
      // A new recipe belongs to the caller's company and starts unpublished; only the publish
      // route changes that.
      const ownership = { company_id, created_by: caller.userId, is_published: false };
      return json(database.write(TABLE, { ...recipe, ...ownership }), 201);
    }),

    route('PATCH /api/v2/staff/company-recipes/:id', (call) => {
      const { id, company_id } = editable(call);
      const body = call.request.json();
      // The name is checked only if the body contains one. Otherwise this is false, and spreading
      // false adds nothing.
      const renamed = 'name' in body && { name: freeName(body, company_id, id) };
      return json(database.write(TABLE, { ...fieldsOf(body), ...renamed, id }));
    }),

    route('POST /api/v2/staff/company-recipes/:id/publish', (call) => {
      const is_published = boolean(call.request.json(), 'is_published');
      return json(database.write(TABLE, { id: editable(call).id, is_published }));
    }),

    route('DELETE /api/v2/staff/company-recipes/:id', (call) => {
      database.delete(TABLE, String(editable(call).id));
      return noContent;
    }),

    route('GET /api/v2/staff/sync/personal-recipes', (call) =>
      clientFeed(parts, call, database.table('personal_recipes').rows()),
    ),

    route('POST /api/v2/staff/clients/:contractId/recipes', ({ request, params, caller }) => {
      // The path carries a contract, and the recipe goes to the client named in it, once the
      // caller is known to reach that contract.
      const { client_id: user_id } = reach.row(caller, 'client_contracts', params.contractId);
      const body = request.json();
      const id = newId(body, 'personal_recipes');
      // Unlike company recipes, personal ones may share a name, so only its presence is checked.
      const recipe = { ...BLANK, ...fieldsOf(body), id, name: nonEmptyText(body, 'name') };
      const unused = { is_favorite: false, times_cooked: 0 };
      return json(database.write('personal_recipes', { ...recipe, ...unused, user_id }), 201);
    }),
  ];
};
