/*
 * Checks that the detail of a completed check-in offers a button that opens the client's answers
 * in a layout tab.
 */
import type { FeedRowOf } from '@shared/activity/activity-feed';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { useLayoutStore } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { ActivityRowDetail } from './activity-row-detail';

it('leads from a check-in to its answers', async () => {
  stubBridge();
  // Both the survey id and the response id are needed for the button to appear.
  const row = {
    type: 'survey_completed',
    title: 'Check-in',
    payload: { completion_id: 'c', survey_id: 's', survey_response_id: 'r' },
  } as FeedRowOf<'survey_completed'>;
  render(<ActivityRowDetail row={row} clientId="felix" />, withCache());
  await userEvent.click(screen.getByRole('button'));
  // Looks at the layout store, since the click draws nothing here. The client's id is expected
  // twice, as userId and as clientId.
  expect(Object.values(useLayoutStore.getState().tabs)).toContainEqual(
    expect.objectContaining({
      type: 'survey-responses',
      params: { surveyId: 's', responseId: 'r', userId: 'felix', clientId: 'felix' },
    }),
  );
});
