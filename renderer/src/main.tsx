import 'virtual:icon-font.css';
import './styles/index.css';
import { createRoot } from 'react-dom/client';
import { i18n } from './i18n';

const root = document.getElementById('root');
if (root) createRoot(root).render(<p className="p-4">{i18n.t('boot.connecting')}</p>);
