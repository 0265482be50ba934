/*
 * Seeds the company's workout library with three folders, one of them nested, and places two
 * templates by ids derived from their names.
 */
import type { DataContext } from '../data/demo-data';
import { LIBRARIES } from './folders.routes';

export function fill({ seed, documents, people }: DataContext): void {
  const folder = (name: string, parent_id = '') => ({
    id: seed.id('folder', name),
    name,
    parent_id,
  });
  const beginners = folder('Einstieg');
  const short = folder('Wenig Zeit', beginners.id);
  // Revision and operations are left out; `storedLibrary` reads them as 0 and an empty list.
  documents.replace(LIBRARIES, `${people.companyId}/workout`, {
    folders: [beginners, short, folder('Reha')],
    placements: {
      [seed.id('workout-template', 'Ganzkörper für den Einstieg')]: beginners.id,
      [seed.id('workout-template', 'Zwei Tage für Vielbeschäftigte')]: short.id,
    },
  });
}
