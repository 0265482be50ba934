/*
 * Completes a profile edit with the full name, which withFullName derives from the change and the
 * stored row.
 */
import { withFullName } from '@shared/people/display-name';
import { rulesOf } from './edit-rules';

export const profiles = rulesOf<'profiles'>({
  completed: ({ before, change }) => withFullName(change, before),
});
