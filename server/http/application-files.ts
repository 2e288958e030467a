import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { compress } from 'hono/compress';

/** Serves the built application, and nothing outside its folder. */
export function applicationFiles(folder: string): Hono {
  return new Hono()
    .use(compress(), async (context, next) => {
      await next();
      // The name of an asset changes with its content. All else, the start page and the offline worker above all, keeps
      // its name from one release to the next.
      const staysAsItIs = context.res.ok && context.req.path.startsWith('/assets/');
      context.header('Cache-Control', staysAsItIs ? 'public, max-age=31536000, immutable' : 'no-cache');
      context.header('X-Content-Type-Options', 'nosniff');
      // A foreign page could lay something harmless over the application, and have its buttons pressed. It frames itself.
      context.header('Content-Security-Policy', "frame-ancestors 'self'");
    })
    .use(serveStatic({ root: folder }));
}
