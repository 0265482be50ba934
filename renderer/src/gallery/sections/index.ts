import type { ComponentType } from 'react';
import { GeneralCharts } from './charts/general';
import { InsightCharts } from './charts/insights';
import { MetricCharts } from './charts/metric';
import { SleepCharts } from './charts/sleep';
import { Controls } from './controls';
import { Figures } from './figures';
import { Icons } from './icons';
import { Layers } from './layers';
import { PageParts } from './page-parts';
import { Time } from './time';

/** The sheets of the gallery, in their order on the page. */
export const sections: readonly { title: string; Content: ComponentType }[] = [
  { title: 'Controls', Content: Controls },
  { title: 'Time', Content: Time },
  { title: 'Figures and cards', Content: Figures },
  { title: 'Layers and states', Content: Layers },
  { title: 'Page parts', Content: PageParts },
  { title: 'Metric charts', Content: MetricCharts },
  { title: 'Sleep charts', Content: SleepCharts },
  { title: 'General charts', Content: GeneralCharts },
  { title: 'Insight charts', Content: InsightCharts },
  { title: 'Icons', Content: Icons },
];
