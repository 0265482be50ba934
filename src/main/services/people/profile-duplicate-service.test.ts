/*
 * Checks the ranking of possible duplicates and the refusal of a changed scope, using profiles
 * from a generator in place of the company's scan.
 */
import { expect, it } from 'vitest';
import { ProfileDuplicateService } from './profile-duplicate-service';

const person = (first_name: string, last_name: string, email = '') => ({
  id: first_name,
  first_name,
  last_name,
  email,
});
async function* pageOf(...people: ReturnType<typeof person>[]) {
  yield people;
}
const identity = () => ({ userId: 'me', companyId: 'ours', roles: ['trainer'] });
const request = { actorId: 'me', companyId: 'ours', name: '', email: '' };

it('puts the best five first, equal ones in name order', async () => {
  // The names come in reverse, so the expected order can't stem from the input. Six Anns and Zoe
  // match; the limit of five cuts off AnnF and AnnG.
  const people = [
    ...[...'GFEDCB'].map((letter) => person(`Ann${letter}`, 'Berger')),
    person('Zoe', 'Zell', 'anna.berger@mail.example'),
    person('Otto', 'Fern'),
  ];
  const service = new ProfileDuplicateService(
    () => pageOf(...people),
    identity,
    () => '1',
  );
  // The address has its last two letters swapped and still counts as Zoe's.
  const query = { ...request, name: 'Anna Berger', email: 'anna.berger@mail.exampel' };
  const { matches } = await service.find(query);
  expect(matches.map(({ entity, matchedField }) => `${entity.uuid} ${matchedField}`)).toEqual([
    'Zoe email',
    'AnnB name',
    'AnnC name',
    'AnnD name',
    'AnnE name',
  ]);
});

it('fails for another company, and when the scope moves during the check', async () => {
  let revision = '1';
  const service = new ProfileDuplicateService(
    () => pageOf(person('A', 'B')),
    identity,
    () => revision,
  );
  await expect(service.find({ ...request, companyId: 'theirs' })).rejects.toThrow('scope changed');
  // `find` captures the scope before its first await, so revision `1` is already held when the
  // next line changes it.
  const finding = service.find({ ...request, name: 'Anna' });
  revision = '2';
  await expect(finding).rejects.toThrow('Profile scope changed');
});
