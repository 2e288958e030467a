/*
 * Draws a miniature window for each layout as inline SVG. LayoutSketch picks the drawing by mode
 * and supplies the frame of 160 by 80 units in which the three drawings place their shapes.
 * Colours come from CSS variables, so a drawing follows the theme without code. Later shapes paint
 * over earlier ones, so grounds must stay before words and bars.
 */
import type { ComponentType } from 'react';
import type { LayoutMode } from '../../state/app-config';
import './layout-sketch.css';

/**
 * The Record type demands a drawing for each layout mode, so a new mode fails to compile until it
 * has one.
 */
const sketches: Record<LayoutMode, ComponentType> = { p6: P6Sketch, msp: MspSketch, '4d': FourDSketch };

/** A small drawing of a layout's window, in the colours of the theme. */
export function LayoutSketch({ mode }: { mode: LayoutMode }) {
  // The capital letter matters: JSX would take a lower-case name for an HTML or SVG tag.
  const Sketch = sketches[mode];
  return (
    <svg className="layout-sketch painted" viewBox="0 0 160 80" aria-hidden="true">
      <Sketch />
    </svg>
  );
}

/**
 * Bars share their heights with the words at their left, such as y = 18, 24 and 30, so move both
 * together. The milestone starts at (143, 51.5) and spans 2.5 each way, which centres it on the
 * row at y = 54.
 */
function P6Sketch() {
  return (
    <>
      <path fill="var(--background)" d="M0 0h160v80H0z" />
      <path fill="var(--surface)" d="M10 9h140v51H10zM10 62h140v18H10z" />
      <path fill="var(--band-0)" d="M10 9h140v6H10z" />
      <path fill="var(--band-1)" d="M10 33h140v6H10z" />
      <path stroke="var(--line)" d="M66 9v51" />
      <g className="sketch-words">
        <path d="M5 4.5h8m4 0h8m4 0h8m4 0h8M14 12h26M18 18h8m4 0h28M18 24h8m4 0h20M18 30h8m4 0h25M14 36h20" />
        <path d="M18 42h8m4 0h23M18 48h8m4 0h29M18 54h8m4 0h17M29 66h11m4 0h11M14 74h30m8 0h38m8 0h26" />
        <path d="M4 13h2M4 20h2M4 27h2M4 34h2M154 13h2M154 20h2M154 27h2" />
      </g>
      <g strokeWidth="3">
        <path stroke="var(--p6-actual)" d="M70 18h15M79 24h12" />
        <path stroke="var(--p6-remaining)" d="M91 24h10M97 42h22M121 54h13" />
        <path stroke="var(--p6-critical)" d="M93 30h20M113 48h28" />
      </g>
      <path fill="var(--p6-milestone)" d="m143 51.5 2.5 2.5-2.5 2.5-2.5-2.5z" />
      <path stroke="var(--accent)" strokeWidth="1.6" strokeLinecap="round" d="M14 66h11" />
    </>
  );
}

/**
 * The summary bar runs from 80 to 146, exactly over the three bars below it (80 to 100, 100 to
 * 122, 122 to 146). Each thin link leaves the end of a bar and drops to the next row: from (100,
 * 47) it goes 3 right and 5 down, to the top of the bar at y = 54.
 */
function MspSketch() {
  return (
    <>
      <path fill="var(--surface)" d="M0 0h160v80H0z" />
      <path fill="var(--title-ground)" d="M0 0h160v7H0zM0 7h14v6H0z" />
      <path stroke="var(--line)" d="M0 28.5h160M0 34.5h160M74 28.5V80M14 29v51" />
      <g className="sketch-words">
        <path d="M18 10h7m5 0h7m5 0h7m5 0h7M4 25h12m6 0h12m14 0h12m14 0h12M44 16h14M44 20h9M98 16h14M98 20h9M98 24h12" />
        <path d="M6 40h2M6 47h2M6 54h2M6 61h2M6 68h2M18 40h24M22 47h20M22 54h26M22 61h17M22 68h22M56 40h12M56 47h12M56 54h12M56 61h12M56 68h12" />
      </g>
      <path fill="var(--icon-add)" d="M6 15h8v6H6zM70 15h8v6h-8z" />
      <path fill="var(--icon-help)" d="M24 15h8v6h-8z" />
      <path fill="var(--icon-go)" d="M84 15h8v6h-8z" />
      <path stroke="var(--bar-summary)" strokeWidth="2" d="M80 40h66" />
      <path stroke="var(--bar)" strokeWidth="3.5" d="M80 47h20M100 54h22M122 61h24" />
      <path fill="none" stroke="var(--bar)" strokeWidth="0.7" d="M100 47h3v5M122 54h3v5M146 61h1v4" />
      <path fill="var(--bar-summary)" d="m147 65.5 2.5 2.5-2.5 2.5-2.5-2.5z" />
    </>
  );
}

/**
 * The solid is two stacked blocks, and the shade covers the right face of both, from y = 24 to 51
 * at its outer edge. At the bottom the accent line ends at 16 + 66 = 82, the centre of the circle,
 * so the two move together.
 */
function FourDSketch() {
  return (
    <>
      <path fill="var(--surface)" d="M0 0h160v80H0z" />
      <path fill="var(--background)" d="M46 9h78v60H46z" />
      <path stroke="var(--line)" strokeWidth="0.6" d="M0 9h160M0 69h160" />
      <g className="sketch-words">
        <path d="M5 4.5h8m4 0h8m4 0h8M4 16h8M4 24h8M4 32h8M4 40h8M4 48h8M4 56h8" />
        <path d="M129 16h7m4 0h7M129 26h25M129 33h18M129 40h22M16 74.5h138" />
      </g>
      <g strokeWidth="3">
        <path stroke="var(--bar-done)" d="M16 16h8M19 24h9" />
        <path stroke="var(--bar-active)" d="M24 32h10" />
        <path stroke="var(--bar)" d="M28 40h8M31 48h9M36 56h7" />
      </g>
      <path fill="var(--line)" d="m85 40 32 12-32 13-32-13z" />
      <path fill="var(--bar-done)" d="m65 33 20 8 20-8v18l-20 8-20-8z" />
      <path fill="var(--bar-active)" d="m85 16 20 8v9l-20 8-20-8v-9z" />
      <path className="sketch-shade" d="m85 32 20-8v27l-20 8z" />
      <path
        fill="none"
        stroke="var(--background)"
        strokeWidth="0.7"
        d="m65 24 20 8 20-8M65 33l20 8 20-8M65 42l20 8 20-8"
      />
      <g fill="var(--accent)">
        <path d="m5 71.5 5 3-5 3zM129 48h16v5h-16zM16 73.7h66v1.6H16z" />
        <circle cx="82" cy="74.5" r="2.4" />
      </g>
    </>
  );
}
