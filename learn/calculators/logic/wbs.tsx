/*
 * Splits a project evenly into work packages and judges their size against a band of percentages.
 * `work` derives the count, the share and the value of a package and settles whether it is inside
 * the band. `Result` gives the tiles their tone by that answer, `Sizing` puts it into words, and
 * `drawPackages` paints the packages against the limits.
 */
import { counted } from '../../../src/basics/texts';
import { packageBand } from '../../content/cases';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { money, num } from '../../pieces/numbers';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { number, range } from '../kit/controls';
import { axes, bar, dashedLine, displayFont, line, monoFont, scale, tx } from '../kit/drawing';

/**
 * Both limits are in per cent of the project value, the unit of `share`, and belong to the band
 * themselves.
 */
const [least, most] = packageBand;
/** More bars than this would be too thin to see. */
const barsAtMost = 60;

interface Figures {
  branches: number;
  pkgs: number;
  /** Of one package, in per cent of the project value. */
  share: number;
  /** Of one package, in AED. */
  value: number;
  inBand: boolean;
}

export const wbs = calculator({
  t: 'WBS builder',
  tag: 'the 100% rule and package sizing',
  controls: {
    value: number('Project value (AED m)', 300, 5, 5),
    branches: range('Level 1 branches', 2, 8, 1, 4),
    packages: range('Packages per branch', 2, 40, 1, 8),
  },
  // 4 branches of 8 make 32 packages of 3.125% each; of 300 million, that is 9,375,000 apiece. A
  // project value below 1 million counts as 1 million. The controls allow no fewer than 2 × 2
  // packages, so nothing is divided by zero.
  work({ value, branches, packages }): Figures {
    const pkgs = branches * packages;
    const share = 100 / pkgs;
    return {
      branches,
      pkgs,
      share,
      value: (Math.max(1, value) / pkgs) * 1_000_000,
      inBand: share >= least && share <= most,
    };
  },
  chal: {
    text: `Set the breakdown so that every work package falls inside the ${least}–${most}% band, with at least 40 packages.`,
    test: ({ inBand, pkgs }) => inBand && pkgs >= 40,
  },
  // The 100% tile shows one decimal, and 1000 divides evenly by the branches just when one decimal
  // is exact: 8 × 12.5% gets “=”, 3 × 33.3% gets “≈”.
  Result: (figures) => {
    const { branches, pkgs, share, value, inBand } = figures;
    const tone = inBand ? 'good' : 'bad';
    return (
      <>
        <Tiles>
          <Kpi k="Branches" v={branches} />
          <Kpi k="Work packages" v={pkgs} />
          <Kpi k="Each package" v={`${num(share)}%`} sub="of project value" tone={tone} />
          <Kpi k="Value each" v={`AED ${money(value)}`} tone={tone} />
          <Kpi
            k="100% rule"
            v={`${branches} × ${num(100 / branches, 1)}% ${1000 % branches === 0 ? '=' : '≈'} 100%`}
            sub="holds by construction"
            tone="good"
          />
        </Tiles>
        <Sizing {...figures} />
        <Chart
          ratio={0.3}
          label="WBS package size distribution against the 0.5 to 2 percent band"
          draw={drawPackages(figures)}
        />
      </>
    );
  },
});

/** What the size of the packages means for whoever has to control them. */
function Sizing({ share, inBand }: Figures) {
  if (inBand) {
    return (
      <p className="remark ok">
        <b>
          Inside the {least}–{most}% band.
        </b>{' '}
        A package of this size is small enough to show what is failing, and large enough to be worth controlling.
      </p>
    );
  }
  // Sizes inside the band have returned above, so a share that is not over the upper limit must be
  // under the lower one.
  return (
    <p className="remark muted">
      <b>{share > most ? 'Too coarse.' : 'Too fine.'}</b>{' '}
      {share > most
        ? `At ${num(share)}% of the project, a package that is late cannot show which part of it is late.`
        : `At ${num(share)}% of the project, a package costs more to measure and report than the measurement is worth.`}
    </p>
  );
}

function drawPackages({ pkgs, share, inBand }: Figures): Draw {
  return (g, w, ht) => {
    const pad = { l: 48, r: 10, t: 24, b: 22 };
    const right = w - pad.r;
    const bottom = ht - pad.b;
    // Runs from the bottom up, so a larger share has a smaller y. The top is 3%, or 1.4 times the
    // share if that is more: 3.125% gives 4.375%.
    const y = scale(0, Math.max(3, 1.4 * share), bottom, pad.t);
    bar(g, pad.l, y(most), right - pad.l, y(least) - y(most), '#F2F9F5');
    const shown = Math.min(pkgs, barsAtMost);
    const step = (right - pad.l) / shown;
    for (let place = 0; place < shown; place++) {
      // Half a pixel on either side leaves a gap of one between bars.
      bar(g, pad.l + place * step + 0.5, y(share), step - 1, bottom - y(share), inBand ? C.grn : C.red);
    }
    for (const limit of packageBand) {
      // The bars may have the colour of the limits.
      line(g, [pad.l, y(limit)], [right, y(limit)], '#fff', 3);
      dashedLine(g, [pad.l, y(limit)], [right, y(limit)], C.grn);
    }
    const label = (text: string, share: number) => tx(g, text, pad.l - 4, y(share) + 4, C.grn, monoFont(11), 'right');
    // Coarse packages stretch the scale and push the limits together. Closer than 12 pixels, their
    // labels would collide, so one label in the middle names both.
    if (y(least) - y(most) < 12) label(`${least}–${most}%`, (least + most) / 2);
    else for (const limit of packageBand) label(`${limit}%`, limit);
    axes(g, w, ht, pad, 'work packages →');
    tx(g, `${counted(pkgs, 'package')} @ ${num(share)}% each`, pad.l, 15, C.navy, displayFont(12));
    if (pkgs > barsAtMost && w > 420) tx(g, `(first ${barsAtMost} shown)`, right, 15, C.mute, monoFont(11), 'right');
  };
}
