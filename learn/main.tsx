import { createRoot } from 'react-dom/client';
import { registerOfflineCache } from '../src/platform/offline/register';
import { CoursePage } from './page/course-page';
import { boot } from './state/course';
import './page/page.css';
import './pieces/pieces.css';

boot();
createRoot(document.getElementById('root')!).render(<CoursePage />);
registerOfflineCache('../');
