import { expect, it } from 'vitest';
import { sampleAnalytics } from '@/test/sample-analytics';
import { generateClientReport, reportFileName } from './client-report';
import type { ReportData } from './report-types';

const dataOf = (client: ReportData['client'], exercises: readonly string[] = []): ReportData => {
  const personalRecords = exercises.map((exercise) => ({
    exercise,
    exerciseId: null,
    weight: 100,
    reps: 5,
    date: '2026-02-01',
  }));
  const analytics = sampleAnalytics({ workout: { intensity: { personalRecords } } });
  return { client, analytics, generatedAt: new Date(2026, 2, 1, 23, 30) };
};

it.each([
  [{ first_name: 'Anna  Lena', last_name: 'a/b' }, 'Anna_Lena_a_b_report_2026-03-01.pdf'],
  [{ email: 'kim@example.test' }, 'client_report_2026-03-01.pdf'],
])('names the file of %j', (client, name) => {
  expect(reportFileName(dataOf(client))).toBe(name);
});

it.each([
  ['Krämer', 'Rudern', []],
  ['Şahin Yılmaz', 'Rudern', ['latin', 'latin-ext']],
  ['Krämer', 'Жим', ['cyrillic']],
])('embeds only the fonts that %s and %s need', (last_name, exercise, fonts) => {
  const pdf = generateClientReport(dataOf({ last_name }, [exercise]), {
    includeWorkout: true,
  }).output();
  const embedded = [...pdf.matchAll(/\/FontName \/([\w-]+)/g)].map(([, name]) => name);
  expect(embedded.sort()).toEqual(fonts);
});

it('goes on over pages, in pounds for an imperial reader', () => {
  const data = dataOf({ email: 'kim@example.test' }, Array(40).fill('Row'));
  const doc = generateClientReport(data, {
    includeWorkout: true,
    includeGoals: true,
    unitSystem: 'imperial',
  });
  expect(doc.getNumberOfPages()).toBe(2);
  expect(doc.output()).toContain('(kim@example.test)');
  expect(doc.output().match(/\(220,5 lb\)/g)).toHaveLength(40);
});
