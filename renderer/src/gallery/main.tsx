import 'virtual:icon-font.css';
import './gallery.css';
import { createRoot } from 'react-dom/client';
import { showLanguage } from '@/i18n';
import { readTypedDates } from '@/lib/input/typed-dates';
import { undoInFields } from '@/lib/input/undo-in-fields';
import { undoInTexts } from '@/lib/input/undo-in-texts';
import { useSyncStore } from '@/stores/sync-store';
import { Gallery } from './gallery';

// Its own texts are English, so the controls use it as well.
await showLanguage('en');
readTypedDates();
undoInFields();
undoInTexts();
// Otherwise every empty list would say that it is still loading.
useSyncStore.getState().setInitialSyncComplete(true);

const root = document.getElementById('root');
if (root) createRoot(root).render(<Gallery />);
