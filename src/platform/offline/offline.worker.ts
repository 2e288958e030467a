import { answerTo } from './answers';
import { keepRelease, type Release } from './release';

// TypeScript's own types of a service worker cannot stand in one program with those of a page.
interface LastingEvent {
  waitUntil(work: Promise<unknown>): void;
}

interface WorkerEvents {
  install: LastingEvent;
  activate: LastingEvent;
  fetch: LastingEvent & { request: Request; respondWith(answer: Promise<Response>): void };
  message: LastingEvent & { data: unknown };
}

declare const self: {
  registration: { scope: string };
  clients: { claim(): Promise<void> };
  skipWaiting(): Promise<void>;
  addEventListener<Type extends keyof WorkerEvents>(type: Type, listener: (event: WorkerEvents[Type]) => void): void;
};

/** Written in by the build, so each release has another worker script and the browser replaces the running one. */
declare const RELEASE: Release;

const home = self.registration.scope;
let keeping = Promise.resolve();

self.addEventListener('install', (event) => event.waitUntil(self.skipWaiting()));
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('fetch', (event) => {
  const answer = answerTo(event.request, home, (work) => event.waitUntil(work));
  if (answer) event.respondWith(answer);
});

// Not at install or activate: the first would delay the taking over, and the page's requests wait for the second.
self.addEventListener('message', (event) => {
  const used = Array.isArray(event.data) ? event.data : [];
  keeping = keeping.then(() => keepRelease(RELEASE, home, used));
  event.waitUntil(keeping);
});
