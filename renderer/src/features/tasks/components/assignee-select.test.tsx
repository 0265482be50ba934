/*
 * Checks that the assignee select still names a chosen person who is no longer on the team and is
 * marked as having left.
 */
import { render, screen } from '@testing-library/react';
import { it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AssigneeSelect } from './assignee-select';

signedIn();

it('names who is chosen, also somebody who has left and whose tasks others have by now', () => {
  stubBridge();
  // Emre has a profile but no role, which makes him a former colleague. Anna is the one member of
  // the team.
  useLookupStore.setState({
    roles: [{ id: 'r', user_id: 'anna', role: 'trainer' }],
    profiles: new Map([['emre', { id: 'emre', first_name: 'Emre' }]]),
  });
  // No task of Emre's is set up here, so the value alone has to bring him into the options.
  render(<AssigneeSelect value="emre" onChange={vi.fn()} />, withCache());
  // `getByText` throws when nothing matches, so it is the assertion. The expected text is the
  // German one.
  screen.getByText('Emre (ausgeschieden)');
});
