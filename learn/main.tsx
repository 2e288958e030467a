// First, so that the styles of a view can go beyond those of all.
import './page/page.css';
import './pieces/pieces.css';
import { createRoot } from 'react-dom/client';
import { registerOfflineCache } from '../src/platform/offline/register';
import { CoursePage } from './page/course-page';
import { boot } from './state/course';

boot();
createRoot(document.getElementById('root')!).render(<CoursePage />);
registerOfflineCache('../');
