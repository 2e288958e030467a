import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/theme.css';
import '../ui/controls/controls.css';
import { projectStore } from '../state/project-store';
import { AppShell } from './app-shell';

projectStore.getState().setStatus('Import a P6 XER or MS Project schedule, open a project file, or try a sample.');

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <AppShell />
  </StrictMode>,
);
