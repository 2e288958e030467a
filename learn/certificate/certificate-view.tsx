/*
 * Shows the certificate page once the final assessment is passed, and a notice with the pass mark
 * until then. The saved course feeds both the name field and the drawing, so typing a name changes
 * the save and the certificate is rendered from it again. The canvas is shared through a ref,
 * which lets the download take its image from what has been drawn.
 */
import { useRef } from 'react';
import { saveBlob } from '../../src/platform/files';
import { printPage } from '../../src/platform/print';
import { Chart } from '../calculators/kit/chart';
import { passMark, questionCount } from '../final/final-results';
import { save, say, useSave } from '../state/course';
import { drawCertificate } from './drawing';
import './certificate.css';

/** The certificate of whoever has passed the final assessment. */
export function CertificateView() {
  const hasPassed = useSave(({ master }) => master.done);
  if (hasPassed) return <Certificate />;
  return (
    <div className="lockmsg">
      <h1>Not yet</h1>
      <p>
        Pass the final assessment ({passMark} of {questionCount}) to receive the certificate.
      </p>
    </div>
  );
}

function Certificate() {
  // The whole save is needed here, because the drawing reads the name, the progress and the final
  // score from it.
  const S = useSave((current) => current);
  // Chart receives this ref, and download reads it later. While it is still null, the optional
  // call makes a click do nothing.
  const canvas = useRef<HTMLCanvasElement>(null);

  const download = () =>
    canvas.current?.toBlob((image) => {
      // The browser hands over null when it cannot make an image of the canvas, so the learner is
      // pointed to printing instead of getting an empty file.
      if (image) saveBlob('vantrel-planning-certificate.png', image);
      else say('Download unavailable in this context — use Print instead.');
    });

  return (
    <>
      <section className="card no-print">
        <h1>Certificate</h1>
        <p>
          Enter the name you want printed, then download or print. The certificate is drawn on a canvas — nothing is
          fetched from anywhere.
        </p>
        <div className="rowbtns">
          <input
            className="textin"
            style={{ width: 300 }}
            placeholder="Your full name"
            aria-label="Name for the certificate"
            value={S.name}
            onChange={({ target }) => save((current) => ({ ...current, name: target.value }))}
          />
          <button type="button" className="btn" onClick={download}>
            Download PNG
          </button>
          <button type="button" className="btn sec" onClick={() => void printPage('Vantrel planning certificate')}>
            Print
          </button>
        </div>
      </section>
      <div className="card certificate">
        <Chart
          // biome-ignore lint/suspicious/noApproximativeNumericConstant: the height of a sheet is a rounded figure
          ratio={0.707}
          label="Certificate of completion"
          canvas={canvas}
          draw={(g, w, h) => drawCertificate(g, w, h, S)}
        />
      </div>
    </>
  );
}
