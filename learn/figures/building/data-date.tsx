/*
 * Draws four activities on a time axis cut by the data date, with the record on the left and the
 * forecast on the right. Each valid bar is split at that date into a navy part and a teal part;
 * the invalid one is drawn whole in red with a dashed frame. Moving dataDate shifts the
 * backgrounds, the splits and the red line together.
 */
import { clamp } from '../../../src/basics/numbers';
import { Bar, Box, Figure, Line, T } from '../kit';

/**
 * A horizontal position in the drawing, on the same scale as from and to below, not a calendar
 * date.
 */
const dataDate = 420;
const activities = [
  { code: 'A-1010', from: 90, to: 300, status: 'complete' },
  { code: 'A-1020', from: 200, to: 520, status: 'in progress' },
  { code: 'A-1030', from: 470, to: 700, status: 'not started' },
  { code: 'A-1040', from: 250, to: 390, status: 'remaining work before the data date', isInvalid: true },
];

export function DataDate() {
  return (
    <Figure
      height={194}
      title="BEFORE THE DATA DATE LIES THE RECORD, AFTER IT THE PLAN"
      label="The data date divides four activities: one complete, one in progress, one not started, and one with remaining work in the past, which is an error."
    >
      <Bar x={40} y={32} w={dataDate - 40} h={132} fill="#F4F8FA" />
      <Bar x={dataDate} y={32} w={760 - dataDate} h={132} fill="#FCFCFD" />
      <T x={200} y={48} as="s" anchor="middle">
        actuals
      </T>
      <T x={590} y={48} as="s" anchor="middle">
        forecast
      </T>
      {activities.map(({ code, from, to, status, isInvalid }, row) => {
        // Rows start at 62, 88, 114 and 140. The last frame ends at 159, just inside the
        // background, which ends at 164; a fifth row would run out of it.
        const y = 62 + 26 * row;
        // Holding the date within the bar covers the three cases. A-1020 (200 to 520) splits at
        // 420 into 220 navy and 100 teal; A-1010 splits at its end, 300, and is navy only; A-1030
        // splits at its start, 470, and is teal only. The checks below leave out the part with no
        // width.
        const split = clamp(dataDate, from, to);
        // The note on work to come would lie on its bar.
        const noteEnd = from > dataDate ? dataDate - 8 : 712;
        return (
          <g key={code}>
            <T x={45} y={y + 12} as="s">
              {code}
            </T>
            {isInvalid ? (
              <>
                <Box x={from - 3} y={y - 3} w={to - from + 6} h={22} stroke="red" dashes="3 2" />
                <Bar x={from} y={y} w={to - from} h={16} fill="red" />
              </>
            ) : (
              <>
                {from < split && <Bar x={from} y={y} w={split - from} h={16} fill="navy" />}
                {split < to && <Bar x={split} y={y} w={to - split} h={16} fill="teal" />}
              </>
            )}
            <T x={noteEnd} y={y + 12} as="s" anchor="end">
              {status}
            </T>
          </g>
        );
      })}
      <Line from={[dataDate, 26]} to={[dataDate, 172]} color="red" width={2.5} />
      <T x={dataDate + 8} y={48} as="k">
        DATA DATE
      </T>
      <T x={400} y={188} as="k" anchor="middle">
        Remaining work only after it, actual dates only before it, progress recorded on that very day.
      </T>
    </Figure>
  );
}
