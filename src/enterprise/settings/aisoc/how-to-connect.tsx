/**
 * Shows the steps for connecting AiSOC in a details element, which starts folded and is opened by
 * the browser itself, so no state is kept here. The text is fixed and takes nothing from the
 * settings: its ports 3000 and 8081 repeat those in the placeholders of the address fields and
 * have to be changed together with them.
 */
export function HowToConnect() {
  return (
    <details className="how-to-connect">
      <summary>How to connect AiSOC</summary>
      <ol>
        <li>
          Install AiSOC on a server your team controls, as its own instructions say. It needs Docker with 8 GB of
          memory. <code>make up</code> prints the console address and the admin password.
        </li>
        <li>
          Make a push token for Vantrel: in the AiSOC console add a connector and click <b>Reveal push URL</b>, or run{' '}
          <code>docker compose run --rm -T api python -m app.scripts.mint_ingest_token</code>.
        </li>
        <li>
          Enter the console address (port 3000), the ingest address (port 8081), the token and the tenant ID here. Save,
          then send a test event.
        </li>
        <li>Keep the token secret. It is stored encrypted on Vantrel Server and is never shown again here.</li>
      </ol>
      <p className="muted">
        AiSOC is a separate open-source project (MIT licence) by its own authors; Nemarin Labs is not affiliated with
        it.
      </p>
    </details>
  );
}
