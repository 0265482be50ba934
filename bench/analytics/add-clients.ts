/*
 * Seeds a demo server's database with numbered clients, writing a profile, a contract, a trainer
 * assignment and a goal for each. The same n runs through a client's four ids and timestamps,
 * which is how the rows find one another.
 */
import { rowAdder } from '../../demo/data/demo-data';
import type { DemoServer } from '../../demo/server';
import { instant, uuid } from '../measuring/sample-values';

/** Clients with a contract and a goal each, shared between the first two trainers. */
export function addClients({ database, companyId }: DemoServer, count: number): void {
  const trainers = database.find('user_company_roles', ({ role }) => role === 'trainer');
  const add = rowAdder((table, row) => database.seed(table, row), companyId);
  for (let n = 0; n < count; n += 1) {
    const [id, contract] = [uuid(1, n), uuid(2, n)];
    // Scatters the names instead of counting up: n = 1 becomes Kim1919. The first 3000 clients all
    // differ; after that the names repeat.
    const name = `Kim${(n * 7919) % 3000}`;
    add(
      'profiles',
      { id, first_name: name, last_name: 'Muster', full_name: `${name} Muster` },
      instant(n),
    );
    add(
      'client_contracts',
      {
        id: contract,
        client_id: id,
        status: 'active',
        start_date: '2024-01-01',
        end_date: '2040-01-01',
      },
      instant(n),
    );
    add(
      'client_trainer_assignments',
      { id: uuid(3, n), client_contract_id: contract, trainer_id: trainers[n % 2]?.user_id },
      instant(n),
    );
    // Every third goal, from n = 0 on, is completed and the others are active.
    add(
      'client_goals',
      {
        id: uuid(4, n),
        user_id: id,
        contract_id: contract,
        title: 'Goal',
        category: 'training',
        status: n % 3 ? 'active' : 'completed',
      },
      instant(n),
    );
  }
}
