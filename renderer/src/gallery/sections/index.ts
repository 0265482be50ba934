import type { ComponentType } from 'react';
import { Controls } from './controls';
import { Layers } from './layers';

/** The sheets of the gallery, in their order on the page. */
export const sections: readonly { title: string; Content: ComponentType }[] = [
  { title: 'Controls', Content: Controls },
  { title: 'Layers and states', Content: Layers },
];
