/*
 * Builds real PDFs from sample data and looks for the expected strings in their raw output. This
 * works because the text stands there readable, as strings in parentheses followed by the operator
 * `Tj`. The cases cover the file's name, embedded fonts, days in the client's zone, changes of
 * measurements, label widths, page breaks and imperial units.
 */
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { sampleAnalytics } from '@/test/sample-analytics';
import { generateClientReport, reportFileName } from './client-report';
import { REPORT_SECTIONS, type ReportData } from './report-types';

/**
 * Makes one personal record per exercise name, so the length of the list also sets the length of
 * the table.
 */
const dataOf = (client: ReportData['client'], exercises: readonly string[] = []): ReportData => {
  const personalRecords = exercises.map((exercise) => ({
    exercise,
    exerciseId: null,
    weight: 100,
    reps: 5,
    date: '2026-02-01T03:00:00.000Z',
  }));
  const analytics = sampleAnalytics({
    workout: { volume: { totalVolume: 5765.3 }, intensity: { personalRecords } },
  });
  // Months count from zero, so this is 1 March, late in the evening by the machine's clock. West
  // of Greenwich the UTC day would already be the 2nd, while the file's name has to say the 1st.
  return { client, analytics, generatedAt: new Date(2026, 2, 1, 23, 30) };
};

// A run of spaces becomes one underscore and the slash is replaced too. An email address doesn't
// go into the name; 'client' does.
it.each([
  [{ first_name: 'Anna  Lena', last_name: 'a/b' }, 'Anna_Lena_a_b_report_2026-03-01.pdf'],
  [{ email: 'kim@example.test' }, 'client_report_2026-03-01.pdf'],
])('names the file of %j', (client, name) => {
  expect(reportFileName(dataOf(client))).toBe(name);
});

// An umlaut and the small ₂ need no embedded font, while Turkish letters bring in two and Cyrillic
// ones their own.
it.each([
  ['Krämer', 'Rudern', []],
  ['Şahin Yılmaz', 'Rudern', ['latin', 'latin-ext']],
  ['Krämer', 'Жим', ['cyrillic']],
  ['Krämer', 'VO₂ max', []],
])('embeds only the fonts that %s and %s need', (last_name, exercise, fonts) => {
  const pdf = generateClientReport(dataOf({ last_name }, [exercise]), {
    includeWorkout: true,
  }).output();
  // Sorted because the order in which fonts are embedded is of no interest.
  const embedded = [...pdf.matchAll(/\/FontName \/([\w-]+)/g)].map(([, name]) => name);
  expect(embedded.sort()).toEqual(fonts);
});

it('dates a best set by the day on which the client trained', () => {
  const client = { email: 'kim@example.test', timezone: 'America/Los_Angeles' };
  // The evening of 31 January, where the client lives.
  const pdf = generateClientReport(dataOf(client, ['Row']), { includeWorkout: true }).output();
  // The parentheses are the PDF's own and make the match cover a whole cell.
  expect(pdf).toContain('(31.01.2026)');
});

it('names the days between which a measurement changed, if there are two', () => {
  const history = [
    { date: '2026-01-05T12:00:00Z', value: 80 },
    { date: '2026-02-27T12:00:00Z', value: 76 },
  ];
  const weight = {
    ...{ metricId: 'body_weight', metricKey: 'body_weight', metricName: 'body_weight', history },
    ...({ category: 'bodyWeight', trend: 'declining', dataPoints: 2, change: -4 } as const),
    ...{ startValue: 80, currentValue: 76, changePercent: 5, lastUpdated: '2026-02-27T12:00:00Z' },
  };
  // A single reading has nothing to be compared with, so it must not add a percentage to the
  // table.
  const once = { ...weight, dataPoints: 1, change: 0, changePercent: 0 };
  const analytics = sampleAnalytics({ progress: { trends: [weight, once] } });
  const data = { ...dataOf({}), analytics };
  const pdf = generateClientReport(data, { includeProgress: true }).output();
  // Parentheses inside a PDF string are escaped with a backslash, which the pattern has to match
  // as well.
  expect(pdf).toMatch(/80 kg \\\(05\.01\.\\\).*76 kg \\\(27\.02\.\\\)/s);
  // The percentage comes in as a plain 5 and gets its minus from the change of -4. One match in
  // the whole document shows that the single reading has none.
  expect(pdf.match(/\(.*%\) Tj/g)).toEqual(['(-5,0%) Tj']);
});

it('tells how far the client has come', () => {
  const analytics = sampleAnalytics({ goals: { progress: { avgProgressPercent: 53 } } });
  const pdf = generateClientReport({ ...dataOf({}), analytics }, { includeGoals: true });
  expect(pdf.output()).toContain('(53%)');
});

it.each(['en', 'de'])('keeps every label clear of its value in %s', async (language) => {
  await i18n.changeLanguage(language);
  const everything = Object.fromEntries(REPORT_SECTIONS.map((section) => [section, true]));
  // The font size is set because `getTextWidth` measures in the document's current one.
  const doc = generateClientReport(dataOf({}), everything).setFontSize(10);
  const labels = [...doc.output().matchAll(/\((.*:)\) Tj/g)].map(([, label = '']) => label);
  // Guards the next check, which would pass on an empty list if the pattern found no labels.
  expect(labels.length).toBeGreaterThan(15);
  expect(labels.filter((label) => doc.getTextWidth(label) > 64)).toEqual([]);
});

it('goes on over pages, in pounds for an imperial reader', () => {
  // Forty records are too many for one page, and the count of 40 below shows that none is lost at
  // the break.
  const data = dataOf({ email: 'kim@example.test' }, Array(40).fill('Row'));
  const doc = generateClientReport(data, {
    includeWorkout: true,
    includeGoals: true,
    unitSystem: 'imperial',
  });
  expect(doc.getNumberOfPages()).toBe(2);
  expect(doc.output()).toContain('(kim@example.test)');
  // 100 kg are 220.46 lb, shown as 220,5; the total of 5765.3 kg is 12,710.3 lb and is shown
  // whole.
  expect(doc.output().match(/\(220,5 lb\)/g)).toHaveLength(40);
  // Only a load is told in half pounds.
  expect(doc.output()).toContain('(12.710 lb)');
});
