/*
 * Walks the screens of a company that has just been set up, and checks that an empty list says so
 * and explains itself. First come the tabs that need no record, while there is no client yet. Then
 * a first client with one contract is written to the database, and the screens about that client
 * are walked.
 */
import { beforeAll, beforeEach, describe } from 'vitest';
import { emptyStatesIn } from '../support/walk/empty-states';
import { TAB_SCREENS } from '../support/walk/screens';
import { type Check, Walk } from '../support/walk/walk';
import { signedInAs } from '../support/workstation';

const owner = signedInAs('owner', { size: 'new' });
const walk = new Walk(owner, {
  name: 'new-company',
  role: 'owner',
  language: 'en',
  theme: 'light',
});

/** Forms, figures, and lists that have entries from the first day. */
const NEVER_EMPTY =
  /^(settings-(?!rules|custom)|help|activity-catalog|food-database|task-reports|chat-(new|create)|analytics-(portfolio|exercise|prs|engagement)|admin-(overview|company|members|privacy))/;

/**
 * Complains about each empty state that has a title but no hint. flatMap drops the empty lists and
 * keeps the strings.
 */
const explainsEmptiness: Check = async (content) =>
  (await emptyStatesIn(content)).flatMap(({ title, hint }) =>
    hint ? [] : `unexplained: ${title}`,
  );

/**
 * A screen passes on to the stricter check if it is exempt or has an empty state at all. For
 * example, settings-notifications may have none, while settings-rules is taken out of the
 * exemption and must show one.
 */
const saysWhatWillStandThere: Check = async (content, name) =>
  NEVER_EMPTY.test(name) || (await emptyStatesIn(content)).length > 0
    ? explainsEmptiness(content, name)
    : ['an empty list says nothing'];

// Screens that need a record are left out, as a new company has none to open.
walk.tabs(
  TAB_SCREENS.filter(({ needsRecord }) => !needsRecord),
  { check: saysWhatWillStandThere },
);

describe('with its first client', () => {
  const full_name = 'Nora Albers';

  // Belongs to this block alone, so the walk above still finds the company without a client.
  beforeAll(() => {
    const { database, companyId: company_id, seededAt } = owner.server;
    const names = { first_name: 'Nora', last_name: 'Albers', full_name };
    database.together(() => {
      const { id } = database.write('profiles', { ...names, company_id, account_type: 'client' });
      database.write('client_contracts', {
        company_id,
        client_id: id,
        title: 'Probemonat',
        status: 'active',
        start_date: seededAt.toISOString().slice(0, 10),
      });
    });
  });

  // The client and the contract reach the mirror a moment later.
  beforeEach(async () => {
    const workspace = await owner.openClient(full_name);
    await workspace.getByText('Probemonat').first().waitFor();
  });

  walk.tabs(
    TAB_SCREENS.filter(({ type }) =>
      ['client-detail', 'analytics-client', 'contract-detail'].includes(type),
    ),
    { client: full_name, check: explainsEmptiness },
  );
  walk.panels(full_name, explainsEmptiness);
});
