import type { ComponentType } from 'react';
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
  { title: 'Icons', Content: Icons },
];
