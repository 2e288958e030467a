/*
 * Holds the drawings of the large buttons as SVG fragments and renders one by its name. Shapes
 * that several drawings share, such as the chart, the page and the calendar, are built once and
 * put first in a fragment, with details laid over them. SVG paints in document order, so what
 * comes later covers what came before. The keys of the table also make up the type of the names,
 * which ties the ribbon's buttons to drawings that exist.
 */
import type { ReactNode } from 'react';

/* The pictures of the large buttons, on a field of 32 by 32, in the colours of the theme. */

const blue = 'var(--icon-add)';
/**
 * These strings go straight into fill and stroke. If the custom property is not defined where the
 * picture stands, a fill falls back to the inherited one, which is none, and the shape disappears.
 */
const green = 'var(--icon-go)';
/**
 * Like blue and green, it also serves as its own pale shade: a fill at 0.3 opacity inside a stroke
 * at full strength, so no second colour is needed.
 */
const amber = 'var(--icon-help)';
const red = 'var(--icon-stop)';
/**
 * Mostly for outlines and thin lines, but it fills small solid shapes too, such as arrowheads.
 */
const ink = 'var(--picture-line)';
/**
 * The ground of charts and pages. As a stroke it separates things that overlap, as around a badge,
 * or cuts lines into a filled area, as in the spreadsheet.
 */
const paper = 'var(--picture-paper)';

/** A chart of bars with its timescale. */
const chart = (
  <>
    <path fill={paper} stroke={ink} d="M3.5 4.5h25v23h-25z" />
    <path stroke={ink} d="M3.5 9.5h25M11.5 4.5v5M20.5 4.5v5" />
  </>
);

/**
 * The outline runs from 6.5 to 25.5 across and from 3.5 to 28.5 down, with the top right corner
 * cut off; the second part of the path draws the fold. Coordinates end in .5 because a stroke 1
 * wide lies half on each side of its line: at 3.5 it covers 3 to 4 exactly, which keeps it sharp
 * at a size of 32 pixels.
 */
const sheet = <path fill={paper} stroke={ink} d="M6.5 3.5h13l6 6v19h-19zM19.5 3.5v6h6" />;

/** A sign in the corner that says what is done with the thing behind it. */
function badge(color: string, sign: string): ReactNode {
  // The sign is path data in the coordinates of the whole field, not of the circle, so it has to
  // be drawn around 24,24. With its ring the circle reaches from 16.5 to 31.5 and just fits the
  // field. A badge goes last in its picture, or the shapes after it would cover it. The round ends
  // of the stroke turn a line of length .1 into a dot, which is how the letter i gets its own.
  return (
    <>
      <circle cx="24" cy="24" r="7" fill={color} stroke={paper} />
      <path stroke="var(--picture-paper)" strokeWidth="2" strokeLinecap="round" d={sign} />
    </>
  );
}

/**
 * Both strokes run 3.5 to each side of 24. Their round ends add 1, so the sign spans 19.5 to 28.5
 * and stays well inside the circle.
 */
const plus = 'M24 20.5v7M20.5 24h7';

/**
 * The head ends at 15 and the arc of the shoulders peaks at 16, which leaves a gap of 1 between
 * them. The figure takes the left side up to 19.5, so a badge overlaps only the edge of a
 * shoulder.
 */
const person = (
  <>
    <circle cx="11" cy="10" r="5" fill={green} />
    <path fill={green} d="M2.5 28v-4a8.5 8 0 0 1 17 0v4z" />
  </>
);

/**
 * The red strip spans 3 to 27, the outer edges of the outline beneath it, and hides the outline's
 * top. The rings and grid lines come after it so that they stay visible.
 */
const calendar = (
  <>
    <path fill={paper} stroke={ink} d="M3.5 5.5h23v21h-23z" />
    <path fill={red} d="M3 5h24v5H3z" />
    <path stroke={ink} d="M8.5 3v4M21.5 3v4M3.5 15.5h23M3.5 21h23M9.5 10v16.5M15.5 10v16.5M21 10v16.5" />
  </>
);

/**
 * The elements are created once, when the module loads, and the same shared element can stand in
 * several pictures because React elements are not changed. Where a picture shows progress, the
 * pale bar is the whole and the solid one the part done: in halfDone the upper bar runs from 6 to
 * 24 and is solid up to 17, where the dashed line stands.
 */
const pictures = {
  gantt: (
    <>
      {chart}
      <path fill={blue} d="M6 12h9v3H6z" />
      <path fill={green} d="M11 17h10v3H11z" />
      <path fill={amber} d="M17 22h9v3h-9z" />
    </>
  ),
  paste: (
    <>
      <path fill={amber} fillOpacity="0.3" stroke={amber} d="M4.5 6.5h18v21h-18z" />
      <path fill={paper} stroke={ink} d="M9.5 3.5h8v5h-8z" />
      <path fill={paper} stroke={ink} d="M13.5 12.5h15v16h-15z" />
      <path stroke={blue} d="M16.5 16.5h9M16.5 20.5h9M16.5 24.5h6" />
    </>
  ),
  pinned: (
    <>
      <path fill={blue} fillOpacity="0.3" stroke={blue} strokeDasharray="2 2" d="M3.5 20.5h25v7h-25z" />
      <path fill={red} d="M12 3h8v2l-1.5 1v5l3.5 3v2H10v-2l3.5-3V6L12 5z" />
      <path stroke={ink} strokeWidth="2" d="M16 16v7" />
    </>
  ),
  linked: (
    <>
      <path fill={blue} fillOpacity="0.3" stroke={blue} d="M3.5 5.5h14v6h-14z" />
      <path fill={blue} d="M13 21h16v7H13z" />
      <path stroke={ink} strokeWidth="1.5" d="M18 8.5h4.5V18" />
      <path fill={ink} d="M19 16.5h7L22.5 20.5z" />
    </>
  ),
  newTask: (
    <>
      <path stroke={ink} strokeWidth="1.5" d="M3 6.5h20M3 27h12" />
      <path fill={blue} d="M3 12h24v8H3z" />
      {badge(green, plus)}
    </>
  ),
  information: (
    <>
      {sheet}
      <path fill={blue} d="M9.5 12h9v3h-9z" />
      <path stroke={ink} d="M9.5 18.5h7M9.5 22.5h5" />
      {badge(blue, 'M24 23.5v4M24 20.2v.1')}
    </>
  ),
  dashboard: (
    <>
      <path fill={paper} stroke={ink} d="M3.5 4.5h25v23h-25z" />
      <path stroke={blue} strokeWidth="3" d="M11 8.5a4 4 0 1 1-4 4" />
      <path stroke={amber} strokeWidth="3" d="M7 12.5a4 4 0 0 1 4-4" />
      <path fill={green} d="M19 13h2.5v4H19zM22.5 9H25v8h-2.5z" />
      <path stroke={ink} d="M7 21.5h18M7 24.5h12" />
    </>
  ),
  people: (
    <>
      <circle cx="21.5" cy="10" r="4" fill={green} fillOpacity="0.3" stroke={green} />
      <path fill={green} fillOpacity="0.3" stroke={green} d="M15.5 26.5v-4a6 6 0 0 1 13 0v4z" />
      <circle cx="11.5" cy="10.5" r="4.5" fill={blue} />
      <path fill={blue} d="M3.5 28v-4.5a8 7 0 0 1 16 0V28z" />
    </>
  ),
  coins: (
    <>
      <path fill={amber} fillOpacity="0.3" stroke={amber} d="M3.5 12v12c0 2 3.5 3.5 7.5 3.5s7.5-1.5 7.5-3.5V12" />
      <path stroke={amber} d="M3.5 16c0 2 3.5 3.5 7.5 3.5s7.5-1.5 7.5-3.5M3.5 20c0 2 3.5 3.5 7.5 3.5s7.5-1.5 7.5-3.5" />
      <ellipse cx="11" cy="12" rx="7.5" ry="3.5" fill={amber} />
      <path stroke={green} strokeWidth="2" d="m17 10 4-4 3 2 5-5" />
      <path stroke={ink} d="M22.5 13v14.5M25.5 11v16.5M28.5 9v18.5" />
    </>
  ),
  halfDone: (
    <>
      {chart}
      <path fill={blue} fillOpacity="0.35" d="M6 12h18v5H6zM10 20h15v5H10z" />
      <path fill={blue} d="M6 13.5h11V15.5H6zM10 21.5h5v2h-5z" />
      <path stroke={red} strokeDasharray="2 1.5" d="M17 10v17" />
    </>
  ),
  spreadsheet: (
    <>
      {sheet}
      <path fill={green} d="M3 14h17v11H3z" />
      <path stroke={paper} d="M3 17.5h17M3 21.5h17M8.5 14v11M14.5 14v11" />
    </>
  ),
  calculator: (
    <>
      <path fill={paper} stroke={ink} d="M6.5 3.5h19v25h-19z" />
      <path fill={green} d="M9 6h14v5H9z" />
      <path
        fill={blue}
        d="M9 14h3.5v3H9zM14.2 14h3.5v3h-3.5zM9 19h3.5v3H9zM14.2 19h3.5v3h-3.5zM9 24h3.5v2.5H9zM14.2 24h3.5v2.5h-3.5z"
      />
      <path fill={amber} d="M19.5 14H23v3h-3.5zM19.5 19H23v7.5h-3.5z" />
    </>
  ),
  entire: (
    <>
      {chart}
      <path fill={blue} d="M10 13h8v3h-8zM15 19h7v3h-7z" />
      <path fill={green} d="m2 25.5 4-4v8zM30 25.5l-4-4v8z" />
      <path stroke={green} strokeWidth="2" d="M5 25.5h22" />
    </>
  ),
  selected: (
    <>
      {chart}
      <path fill={blue} fillOpacity="0.35" d="M6 12h8v3H6zM17 22h8v3h-8z" />
      <path fill={blue} d="M10 17h11v3H10z" />
      <path stroke={green} strokeWidth="1.5" d="M7.8 15v-.7h3M7.8 22v.7h3M23.2 15v-.7h-3M23.2 22v.7h-3" />
    </>
  ),
  newColumn: (
    <>
      <path fill={paper} stroke={ink} d="M3.5 4.5h25v23h-25z" />
      <path fill={green} fillOpacity="0.35" stroke={green} d="M11.5 4.5h9v23h-9z" />
      <path stroke={ink} d="M3.5 9.5h25M3.5 15.5h25M3.5 21.5h25" />
      {badge(green, plus)}
    </>
  ),
  path: (
    <>
      <path fill={amber} d="M3 5h11v5H3zM11 14h10v5H11zM18 23h11v5H18z" />
      <path stroke={ink} strokeWidth="1.5" d="M14 7.5h3.5V12M21 16.5h3.5V21" />
      <path fill={ink} d="M14.5 11h6l-3 3.2zM21.5 20h6l-3 3.2z" />
    </>
  ),
  planner: (
    <>
      {chart}
      <circle cx="8" cy="13.5" r="2" fill={green} />
      <circle cx="8" cy="21.5" r="2" fill={amber} />
      <path fill={blue} d="M12 12h7v3h-7zM21 12h5v3h-5zM15 20h9v3h-9z" />
    </>
  ),
  assign: (
    <>
      <path fill={blue} fillOpacity="0.3" stroke={blue} d="M13.5 6.5h15v6h-15zM13.5 18.5h15v6h-15z" />
      {person}
    </>
  ),
  newPerson: (
    <>
      {person}
      {badge(green, plus)}
    </>
  ),
  level: (
    <>
      <path stroke={ink} d="M4.5 4v23.5H28" />
      <path fill={blue} d="M7 17h5v10H7zM13 14h5v13h-5zM19 17h5v10h-5z" />
      <path fill={red} fillOpacity="0.35" stroke={red} strokeDasharray="2 1.5" d="M13.5 6.5h4v7h-4z" />
      <path stroke={green} strokeWidth="1.5" d="M5 13.5h22" />
    </>
  ),
  statistics: (
    <>
      {sheet}
      <path fill={blue} d="M9.5 19h3v6h-3z" />
      <path fill={green} d="M14.5 15h3v10h-3z" />
      <path fill={amber} d="M19.5 12h3v13h-3z" />
    </>
  ),
  project: (
    <>
      <path fill={amber} fillOpacity="0.3" stroke={amber} d="M3.5 7.5h9l3 3h13v16h-25z" />
      <path fill={blue} d="M7 14h10v3H7zM11 19h9v3h-9z" />
      {badge(blue, 'M24 23.5v4M24 20.2v.1')}
    </>
  ),
  workingTime: (
    <>
      {calendar}
      <circle cx="23" cy="23" r="6.5" fill={paper} stroke={blue} strokeWidth="2" />
      <path stroke={blue} strokeWidth="1.5" strokeLinecap="round" d="M23 19.5V23l2.5 1.5" />
    </>
  ),
  baseline: (
    <>
      {chart}
      <path fill={blue} d="M6 11.5h10v3H6zM13 19.5h12v3H13z" />
      <path fill={ink} fillOpacity="0.55" d="M6 15h8v2H6zM11 23h12v2H11z" />
    </>
  ),
  update: (
    <>
      {calendar}
      {badge(green, 'm20.7 24.2 2.3 2.3 4.3-4.6')}
    </>
  ),
  fromP6: (
    <>
      {chart}
      <path fill={blue} d="M6 12h12v3H6zM10 17h12v3H10z" />
      {badge(green, 'M24 20.5v7M21 24.7l3 3 3-3')}
    </>
  ),
  toP6: (
    <>
      {chart}
      <path fill={blue} d="M6 12h12v3H6zM10 17h12v3H10z" />
      {badge(green, 'M24 27.5v-7M21 23.3l3-3 3 3')}
    </>
  ),
  usage: (
    <>
      <path fill={paper} stroke={ink} d="M3.5 4.5h25v23h-25z" />
      <path fill={blue} fillOpacity="0.35" d="M4 10h8v17H4z" />
      <path stroke={ink} d="M3.5 9.5h25M12.5 4.5v23M3.5 15.5h25M3.5 21.5h25M20.5 4.5v23" />
      <path stroke={blue} strokeWidth="1.5" d="M15 12.5h3M23 12.5h3M15 18.5h3M23 24.5h3" />
    </>
  ),
  barStyles: (
    <>
      <path fill={blue} d="M3 5h17v5H3z" />
      <path fill={red} d="M7 12h15v5H7z" />
      <path fill={green} d="M3 19h12v5H3z" />
      <path fill={amber} stroke={paper} d="m27.5 9.5 2 2-8.5 10-3-2.5z" />
      <path fill={ink} d="M17 20.5l3 2.5c-1 3-3.5 4.5-7 4.5 2-1.5 2.5-4.5 4-7z" />
    </>
  ),
} satisfies Record<string, ReactNode>;

/**
 * The table is checked with satisfies, not annotated as a Record, so its keys stay known one by
 * one. With an annotation this type would be plain string, and a misspelled name would pass the
 * compiler and draw nothing.
 */
export type PictureName = keyof typeof pictures;

/**
 * Hidden from assistive technology, so the button around it has to carry the name. No width or
 * height is set here: the styles decide the size, and the viewBox scales the drawing to it.
 */
export function Picture({ name }: { name: PictureName }) {
  // The fill of none is inherited, which keeps open lines such as ticks and link arrows from being
  // filled with black. A shape meant to be solid must therefore name its own fill.
  return (
    <svg viewBox="0 0 32 32" fill="none" aria-hidden="true">
      {pictures[name]}
    </svg>
  );
}
