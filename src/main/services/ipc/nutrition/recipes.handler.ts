/*
 * Lists, creates, edits, publishes, deletes and assigns recipes. The two lists are run directly.
 * The writes go through `announced`, which gives `writeAndAnnounce` the write and a callback that
 * broadcasts `onRecipesChanged`, marked as a company or a client change. Errors are handled by
 * what `fail` builds for the entry.
 */
import type {
  AssignRecipeInput,
  CreateCompanyRecipeInput,
  UpdateCompanyRecipeInput,
} from '@shared/nutrition/recipes';
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import {
  assignRecipe,
  createCompanyRecipe,
  listClientRecipes,
  listCompanyRecipes,
} from '../../nutrition/recipes';
import { deleteRecord, fetchRecord } from '../../sdk/call-endpoint';
import { writeAndAnnounce } from '../announce';
import { pathId, relayed } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestContext, RequestTable } from '../request-table';
import { messageFirst, namingAccountChange } from '../server-failure';

const RECIPES = '/api/v2/staff/company-recipes';

/**
 * Makes the failure handler of one entry: `fail('assign recipe')` passes on the text `[RecipesIPC]
 * assign recipe failed:`. The second text is the same for all entries, the lists included.
 */
const fail = (action: string) =>
  namingAccountChange(
    messageFirst(`[RecipesIPC] ${action} failed:`),
    'Session changed during recipe update',
  );

/**
 * `write` is a function and not a promise already under way, so `writeAndAnnounce` decides when
 * the write starts. `kind` is spread last and wins over a `kind` in the change.
 */
const announced = <T>(
  context: RequestContext,
  kind: 'company' | 'client',
  write: () => Promise<T>,
) =>
  writeAndAnnounce(context, write, (change) => broadcast('onRecipesChanged', { ...change, kind }));

/** The company's recipes and those that clients keep. Neither list is mirrored. */
export class RecipesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    listCompanyRecipes: {
      label: 'Failed to load recipes',
      run: listCompanyRecipes,
      failure: fail('list company recipes'),
    },
    createCompanyRecipe: {
      label: 'Failed to create recipe',
      args: z.tuple([relayed<CreateCompanyRecipeInput>()]),
      run: ([recipe], context) => announced(context, 'company', () => createCompanyRecipe(recipe)),
      failure: fail('create company recipe'),
    },
    updateCompanyRecipe: {
      label: 'Failed to save recipe',
      args: z.tuple([pathId, relayed<UpdateCompanyRecipeInput>()]),
      // The path keeps `:id` as a placeholder; the id itself travels in `params`, apart from the
      // body.
      run: ([id, body], context) =>
        announced(context, 'company', () =>
          fetchRecord(`PATCH ${RECIPES}/:id`, { params: { id }, body }),
        ),
      failure: fail('update company recipe'),
    },
    publishCompanyRecipe: {
      label: 'Failed to change visibility',
      args: z.tuple([pathId, z.boolean()]),
      // One entry serves both directions. The page sends the state it wants, `true` or `false`, so
      // repeating a request asks for the same state instead of flipping it.
      run: ([id, is_published], context) =>
        announced(context, 'company', () =>
          fetchRecord(`POST ${RECIPES}/:id/publish`, { params: { id }, body: { is_published } }),
        ),
      failure: fail('publish company recipe'),
    },
    deleteCompanyRecipe: {
      label: 'Failed to delete recipe',
      args: z.tuple([pathId]),
      // `deleteRecord` takes the path parameters directly, without the `params` wrapper that
      // `fetchRecord` expects.
      run: ([id], context) =>
        announced(context, 'company', () => deleteRecord(`DELETE ${RECIPES}/:id`, { id })),
      failure: fail('delete company recipe'),
    },
    listClientRecipes: {
      label: 'Failed to load client recipes',
      run: listClientRecipes,
      failure: fail('list client recipes'),
    },
    assignClientRecipe: {
      label: 'Failed to hand over the recipe',
      args: z.tuple([z.string().catch(''), relayed<AssignRecipeInput>()]),
      // A contract id that is not a string becomes `''` in the schema, so a missing id and an
      // empty one meet the same refusal here.
      run: ([contractId, recipe], context) => {
        // Refusing before `announced` keeps a request without a contract from being written or
        // broadcast.
        if (!contractId) refuse({ success: false, error: 'contractId is required' });
        return announced(context, 'client', () => assignRecipe(contractId, recipe));
      },
      failure: fail('assign recipe'),
    },
  };
}
