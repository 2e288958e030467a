/** The word for a colour of six hexadecimal digits, such as "Dark blue": that of the nearest one which has a name. */
export function colorName(color: string): string {
  const wanted = perceived(color);
  const distances = named.map(([, point]) => Math.hypot(...point.map((value, axis) => value - wanted[axis])));
  return named[distances.indexOf(Math.min(...distances))][0];
}

type Point = readonly [lightness: number, greenToRed: number, blueToYellow: number];

/** The colour in the space "Oklab", in which colours that look alike lie near each other. */
function perceived(color: string): Point {
  const [red, green, blue] = [1, 3, 5].map((place) => {
    const part = Number.parseInt(color.slice(place, place + 2), 16) / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  const long = Math.cbrt(0.4122214708 * red + 0.5363325363 * green + 0.0514459929 * blue);
  const medium = Math.cbrt(0.2119034982 * red + 0.6806995451 * green + 0.1073969566 * blue);
  const short = Math.cbrt(0.0883024619 * red + 0.2817188376 * green + 0.6299787005 * blue);
  const greenToRed = 1.9779984951 * long - 2.428592205 * medium + 0.4505937099 * short;
  const blueToYellow = 0.0259040371 * long + 0.7827717662 * medium - 0.808675766 * short;
  // A colour is called by its hue, however strong it is.
  const strength = Math.sqrt(Math.hypot(greenToRed, blueToYellow)) || 1;
  return [
    0.2104542553 * long + 0.793617785 * medium - 0.0040720468 * short,
    greenToRed / strength,
    blueToYellow / strength,
  ];
}

const named = Object.entries({
  White: '#ffffff',
  'Off white': '#f5f7fa',
  'Light grey': '#cfcfcf',
  Grey: '#8a8d92',
  'Dark grey': '#50555c',
  'Blue grey': '#7487a3',
  'Blue black': '#1b2330',
  Black: '#101010',
  'Pale red': '#fbdcd8',
  'Light red': '#f08a80',
  Red: '#d62f2f',
  'Dark red': '#8c1a14',
  'Pale pink': '#fbe0ee',
  Pink: '#f49ac0',
  Magenta: '#cc1f92',
  'Pale orange': '#ffe3c8',
  'Light orange': '#ffbe82',
  Orange: '#f07a28',
  'Dark orange': '#b9500f',
  'Light brown': '#b98a5c',
  Brown: '#7a4a22',
  Beige: '#ddcfb0',
  Cream: '#fff8e6',
  'Pale yellow': '#fff6b8',
  Yellow: '#ffdc28',
  'Dark yellow': '#c49a10',
  Olive: '#72701c',
  'Pale green': '#e2f6e8',
  'Light green': '#90d89c',
  'Yellow green': '#a0d03a',
  'Bright green': '#18e018',
  'Sea green': '#1cae7c',
  Green: '#2e9d4f',
  'Dark green': '#175c2c',
  Turquoise: '#2cc0ac',
  Teal: '#147c80',
  'Pale blue': '#e4effb',
  'Light blue': '#8fc2f0',
  Blue: '#2a70d6',
  'Dark blue': '#0f4a86',
  Navy: '#0b2478',
  'Pale violet': '#eee6fb',
  'Light violet': '#bda8ea',
  Violet: '#6a4fd8',
  Purple: '#8a2fa6',
  'Dark purple': '#481c66',
}).map(([name, color]) => [name, perceived(color)] as const);
