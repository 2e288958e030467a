/*
 * Turns the table of routes into a Hono application. A request passes the steps for CORS and
 * headers, then its route; unless that is open to anybody, its token and role are looked at before
 * the route's own work starts. What the route returns becomes JSON, a 204 or the `Response`
 * itself, and what it throws becomes a JSON error.
 */
import type { HttpBindings } from '@hono/node-server';
import { type Context, Hono } from 'hono';
import { cors } from 'hono/cors';
import type { AccountRole } from '../../src/interchange/team/accounts';
import type { Account } from '../accounts/accounts';
import { accountOfToken, tokenIn } from '../accounts/sessions';
import { logFailure } from '../log';
import { ownFailure, Refusal } from '../refusal';
import type { Services } from '../services';
import { anId } from './body';
import type { Route } from './route';

type OnNode = { Bindings: HttpBindings };

/** Answers the routes by the rules that hold for every request. */
export function api(routes: readonly Route[], services: Services): Hono<OnNode> {
  const app = new Hono<OnNode>();
  // The application may be served from anywhere. No cookie is used, so a foreign page has nothing to ride on.
  app.use(cors({ allowHeaders: ['Authorization', 'Content-Type'], maxAge: 7200 }));
  // The headers are set after `next`, when there is an answer to carry them, so refusals and the
  // 404 have them too.
  app.use(async (context, next) => {
    await next();
    context.header('Cache-Control', 'no-store');
    context.header('X-Content-Type-Options', 'nosniff');
  });

  for (const route of routes) {
    app.on(route.method, route.path, async (context) => {
      try {
        const answer = await answerTo(route, context, services);
        if (answer instanceof Response) return answer;
        return answer === undefined ? context.body(null, 204) : Response.json(answer);
      } catch (error) {
        if (error instanceof Refusal) return refusing(error);
        // The reason goes to the operator's log, while the caller gets only a general sentence.
        logFailure(`${route.method} /api${route.path} failed`, error);
        return refusing(new Refusal(500, ownFailure));
      }
    });
  }
  // Handlers run in the order they were added, so this one has to stay last.
  return app.all('*', () => refusing(new Refusal(404, 'This Vantrel Server does not offer that.')));
}

async function answerTo(route: Route, context: Context<OnNode>, services: Services): Promise<unknown> {
  // A function, because `idIn` may throw: somebody who is not signed in gets the 401 before any
  // word about the id.
  const call = () => ({ ...services, id: idIn(context), request: context.env.incoming });
  if (route.access === 'anybody') return route.answer(call());
  const account = await admit(services, context.req.header('Authorization'), route);
  return route.answer({ ...call(), account });
}

/**
 * Compared as numbers: a planner (1) may call what asks for a viewer (0), but gets 403 where an
 * admin (2) is asked for.
 */
const ranks: Record<AccountRole, number> = { viewer: 0, planner: 1, admin: 2 };

/** A program of this server, such as the printer of reports. */
const reader: Account = { id: '', email: '', name: '', role: 'viewer' };

async function admit(
  { database, readerTokens }: Services,
  authorization: string | undefined,
  { method, access }: Extract<Route, { access: AccountRole }>,
): Promise<Account> {
  const token = tokenIn(authorization);
  if (!token) throw new Refusal(401, 'Sign in to the Vantrel Server first.');
  // A reader token counts for GET alone. With another method it is looked up like an account's
  // token.
  const reads = method === 'GET' && readerTokens.has(token);
  const account = reads ? reader : await accountOfToken(database, token);
  if (!account) throw new Refusal(401, 'Your sign-in has ended. Sign out in Settings and sign in again.');
  if (ranks[account.role] < ranks[access]) {
    throw new Refusal(403, `Your account is a ${account.role}'s and cannot do this. Ask an administrator.`);
  }
  return account;
}

function idIn(context: Context): string {
  const id = context.req.param('id');
  // A path without ":id" gives an empty string.
  if (id === undefined || anId.safeParse(id).success) return id ?? '';
  throw new Refusal(400, 'An id cannot be that long or hold control characters.');
}

function refusing({ status, message, details }: Refusal): Response {
  return Response.json({ error: message, ...details }, { status });
}
