/*
 * Renders OverviewSection with a single wellness trend and a stubbed bridge that supplies the
 * definition of its metric. The language, the stub and the analytics are all in place before the
 * render, so the first lookup already meets them.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok } from '@/test/page-bridge';
import { sampleAnalytics } from '@/test/sample-analytics';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { OverviewSection } from './overview-section';

signedIn();

it("writes a company's own metric with its unit, and the day of one that is weeks old", async () => {
  await showLanguage('en');
  // The trend below has no unit of its own. 'pts' stands only in this definition, which shares the
  // key 'stress_points' with the trend.
  const items = [{ id: 'tension', metric_key: 'stress_points', name: 'Tension', unit: 'pts' }];
  const getPageAdvanced = async () => ok({ items, total: items.length });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  // Yields 6 on 1 March and 7 on 2 March. Noon UTC keeps the calendar day the same in zones less
  // than twelve hours away.
  const history = [6, 7].map((value, day) => ({ date: `2026-03-0${day + 1}T12:00:00Z`, value }));
  const trend = { metricId: 'tension', metricKey: 'stress_points', metricName: 'stress_points' };
  const analytics = sampleAnalytics({
    progress: {
      trends: [
        {
          ...trend,
          ...{
            category: 'wellness',
            dataPoints: 2,
            trend: 'improving',
            lastUpdated: '2026-03-02T12:00:00Z',
          },
          ...{ currentValue: 7, startValue: 6, change: 1, changePercent: 17, history },
        },
      ],
    },
  });
  render(<OverviewSection analytics={analytics} />, withCache());
  // The definition arrives asynchronously, so this waits for the text with its unit. The anchors
  // reject a longer text such as "17 pts".
  expect(await screen.findByText(/^7 pts$/)).toBeTruthy();
  // Relies on 2 March 2026 lying before the Monday of the client's current week, because a newer
  // reading is shown without its day.
  expect(screen.getByText(/^Mar 2/)).toBeTruthy();
});
