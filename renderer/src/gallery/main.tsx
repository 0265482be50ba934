import 'virtual:icon-font.css';
import './gallery.css';
import { createRoot } from 'react-dom/client';
import { showLanguage } from '@/i18n';
import { Gallery } from './gallery';

// Its own texts are English, so the controls use it as well.
void showLanguage('en');

const root = document.getElementById('root');
if (root) createRoot(root).render(<Gallery />);
