import type { Point3 } from '../../../core/model/records';

/** A building product that has geometry. */
export interface Product {
  expressId: number;
  ifcType: string;
  /** Where `Tag` stands among its attributes. Sites and buildings have none. */
  tagPlace: number | undefined;
}

/** Red, green and blue in sRGB, and alpha, from 0 to 1. */
export type Rgba = [red: number, green: number, blue: number, alpha: number];

/** The geometry of some products, in arrays that pass from a worker to the page without being copied. */
export interface ShapeBatch {
  products: Product[];
  /** One for each colour of each product. */
  shapes: Shape[];
  /** In the file's unit, with y pointing up, and counted from the anchor of their shape. */
  positions: Float32Array<ArrayBuffer>;
  normals: Float32Array<ArrayBuffer>;
  /** Counted from the first vertex of their shape. */
  indices: Uint32Array<ArrayBuffer>;
}

/** The triangles of one colour of one product. They follow those of the shape before in the arrays of the batch. */
export interface Shape {
  /** The place of the product in the batch. */
  product: number;
  color: Rgba;
  /** One of its points. Site coordinates are too long for the 32 bits of a vertex, so only this is given in them. */
  anchor: Point3;
  vertexCount: number;
  indexCount: number;
}

/** A solid as the IFC library gives it. */
export interface Solid {
  /** Six numbers for each: position, then normal. */
  vertices: Float32Array;
  indices: Uint32Array;
  /** Puts it in its place; 16 numbers, column by column. */
  matrix: number[];
  color: Rgba;
}

export interface MeshedProduct {
  product: Product;
  solids: Solid[];
}

/** Colours that are alike to three decimals are one. */
export const colorKey = (color: Rgba) => color.map((part) => part.toFixed(3)).join('|');
