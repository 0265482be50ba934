import 'virtual:icon-font.css';
import './styles/index.css';
import { createRoot } from 'react-dom/client';
import { App } from './app/app';
import { followLanguage } from './i18n/language-sync';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');
await followLanguage();
createRoot(root).render(<App />);
