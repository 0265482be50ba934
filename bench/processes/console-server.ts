/** The demo's server with many members, contracts and audit rows for the console. */
import { rowAdder } from '../../demo/data/demo-data';
import { startDemoServer } from '../../demo/server';
import { offerCommands } from '../measuring/own-process';
import { instant, uuid } from '../measuring/sample-values';

const CLIENTS = 3000;
const CONTRACTS = 5000;
const ASSIGNMENTS = 6000;
const AUDIT_ROWS = 20_000;

const server = await startDemoServer();
const { database } = server;
const companyId = String(database.find('companies')[0]?.id);
const trainers = database.find('user_company_roles', ({ role }) => role === 'trainer');
/**
 * Hands out the trainers in turn. Without any, the index is NaN and the result undefined.
 */
const trainer = (n: number) => trainers[n % trainers.length]?.user_id;
const add = rowAdder((table, row) => database.seed(table, row), companyId);
// The first argument of `uuid` differs per table and the second is the row's number, so later
// loops can work out the ids they refer to. As 7919 and 3000 share no divisor, each number follows
// "Kim" once, but scattered: row 1 is Kim1919, row 2 Kim838.
for (let n = 0; n < CLIENTS; n += 1) {
  add(
    'profiles',
    {
      id: uuid(1, n),
      first_name: `Kim${(n * 7919) % CLIENTS}`,
      last_name: 'Muster',
      email: `kim${n}@mail.example`,
    },
    instant(n),
  );
  add('user_company_roles', { id: uuid(2, n), user_id: uuid(1, n), role: 'client' }, instant(n));
}
// The first 2,000 clients get two contracts, the others one: contract 3000 belongs to client 0
// again.
for (let n = 0; n < CONTRACTS; n += 1) {
  add(
    'client_contracts',
    {
      id: uuid(3, n),
      client_id: uuid(1, n % CLIENTS),
      title: 'Coaching',
      status: 'active',
      end_date: '2030-01-01',
    },
    instant(n),
  );
}
// Assignments 5000 to 5999 give the first 1,000 contracts a second one.
for (let n = 0; n < ASSIGNMENTS; n += 1) {
  add(
    'client_trainer_assignments',
    { id: uuid(4, n), client_contract_id: uuid(3, n % CONTRACTS), trainer_id: trainer(n) },
    instant(n),
  );
}
// Comes to four rows per contract, 5,000 apart.
for (let n = 0; n < AUDIT_ROWS; n += 1) {
  add(
    'audit_log',
    {
      id: uuid(5, n),
      table_name: 'client_contracts',
      action: 'UPDATE',
      primary_key: { id: uuid(3, n % CONTRACTS) },
      row_old: { title: 'Before' },
      row_new: { title: 'Coaching' },
      changed_by: trainer(n),
      changed_at: instant(n),
    },
    instant(n),
  );
}

const { email, password } = server.account('owner');
const commands = { access: () => ({ url: server.url, email, password }) };

export type ConsoleServer = typeof commands;
// Offered last, so `access` is answered only when all rows are in place.
offerCommands(commands, () => server.close());
