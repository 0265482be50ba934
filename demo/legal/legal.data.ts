import type { DataContext } from '../data/demo-data';
import { LegalRegister, receiptFor } from './legal-register';

/** The owner has accepted the terms and one health permission; the company agreement is open. */
export function fill({ seed, documents, people }: DataContext): void {
  const register = new LegalRegister(documents);
  const userId = people.owner.id;
  for (const { kind, scope, document } of register.requirements(
    { userId, companyId: null },
    'de',
  )) {
    if (!document || (kind !== 'terms' && scope !== 'sleep')) continue;
    const id = seed.id('legal acceptance', kind, scope);
    register.store(
      receiptFor(document, {
        id,
        actor_id: userId,
        actor_name: null,
        accepted_at: seed.instant(-90),
      }),
    );
  }
}
