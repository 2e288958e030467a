import type { Time } from '../../basics/time';
import type { DateSource } from '../schedule/span';

export type Axis = 'x' | 'y' | 'z';
export type Point3 = [x: number, y: number, z: number];

/** An element of the loaded 3D model. */
export interface ModelElement {
  id: string;
  expressId: number;
  ifcType: string;
  name: string;
  /** A part of a split element has those of the whole. */
  properties: Record<string, string>;
  /** Of a part: how much of the whole it is, from 0 to 1. */
  share?: number;
  /** Of an element that its file gives no id, so that it goes by its place there: the name that finds it in other files. */
  foundBy?: string;
}

/** How a project's model stood when it was last loaded. By this, what was saved for it is made to fit the next issue. */
export interface ModelIssue {
  /** The point of the file, in metres, that is the origin of the scene. */
  origin: Point3;
  /** Around the model in the scene, but for a few strays. Sections are fractions of it. */
  box: ModelBox;
  /** Of the elements that go by their place, those that anything in the project names. */
  names: ElementName[];
  /** Some elements all over the model. What these say of the next issue tells whether it has moved. */
  landmarks: Landmark[];
}

/** Where an element stood in its file, in metres. */
export interface Landmark extends ModelBox {
  /** What the element is found by, see `idsByMark`. */
  mark: string;
}

export interface ModelBox {
  min: Point3;
  max: Point3;
}

/** What an element that goes by its place is found by in another file. */
export interface ElementName {
  id: string;
  name: string;
  /** Its place among those of that name, counted from 0. */
  number: number;
}

/** Shows an element by the dates of an activity; at most one for each pair. */
export interface ElementLink {
  elementId: string;
  activityId: string;
  profileId: string;
}

export interface LinkRule {
  id: string;
  /** "Name", "IfcType", "GlobalId" or a property. */
  elementProperty: string;
  /** "code", "name", "wbs", "code:" and a code type, or "user:" and a user field. */
  activityField: string;
  match: 'equals' | 'contains' | 'startsWith';
  caseSensitive: boolean;
  profileId: string;
}

/** An element property whose values are found in a field of the activities, with how many of each match. */
export interface RuleSuggestion {
  elementProperty: string;
  activityField: string;
  elementMatches: number;
  activityMatches: number;
}

export interface PhaseAppearance {
  visible: boolean;
  /** "#" and six hexadecimal digits; null for the model's own colour. */
  color: string | null;
  /** 0 opaque to 1 invisible. */
  transparency: number;
}

export type GrowthDirection =
  'none' | 'bottom-up' | 'top-down' | 'west-east' | 'east-west' | 'south-north' | 'north-south';

/** How an element looks before, while and after its activity is under way. */
export interface AppearanceProfile {
  id: string;
  name: string;
  action: 'install' | 'remove' | 'temporary' | 'maintain' | 'neutral';
  before: PhaseAppearance;
  active: PhaseAppearance;
  after: PhaseAppearance;
  /** While under way the element grows more solid with its progress. */
  progressiveFade: boolean;
  growth?: GrowthDirection;
}

export interface SimSettings {
  dateSource: DateSource;
  colorMode: 'profile' | 'status' | 'plan-vs-actual';
  /** How elements without a linked activity are drawn. */
  unlinked: 'show' | 'ghost' | 'hide';
  showPaths: boolean;
}

/** Fractions of an element's bounding box to keep; an absent axis is not clipped. */
export type ClipBox = Partial<Record<Axis, [from: number, to: number]>>;

/** The share of an element that has grown into view. */
export interface GrowthClip {
  axis: Axis;
  lo: number;
  hi: number;
}

/** How an element looks at a date. */
export interface ElementState extends PhaseAppearance {
  clip?: GrowthClip;
}

/** How far an equipment path has moved an element, and by how many radians it has turned it about the upright. */
export interface ElementMotion {
  offset: Point3;
  yaw: number;
}

/** A part of a split element. */
export interface ElementSegment {
  id: string;
  parentId: string;
  name: string;
  axis: Axis;
  from: number;
  to: number;
  /** Of grid parts: their range on every axis. */
  box?: ClipBox;
}

export interface ElementGroup {
  id: string;
  name: string;
  color: string;
  elementIds: string[];
}

/** Elements that move along points while their activity runs. */
export interface EquipmentPath {
  id: string;
  name: string;
  activityId: string;
  elementIds: string[];
  points: Point3[];
  /** The elements turn to face along the path. */
  orient: boolean;
}

export interface CameraPose {
  pos: Point3;
  target: Point3;
  fov: number;
}

/** A plane through the whole model, of which one side is drawn. */
export interface TeardownCut {
  axis: Axis;
  /** A fraction of the model's extent. */
  pos: number;
  /** Keeps the other side. */
  flip: boolean;
}

export interface SectionPlane extends TeardownCut {
  id: string;
  on: boolean;
}

export interface SectionBox {
  on: boolean;
  min: Point3;
  max: Point3;
}

export interface SectionState {
  cuts: SectionPlane[];
  box: SectionBox | null;
  legend?: boolean;
}

/** Colours and dates that are not named stay as they are when the view is shown. */
export interface ViewSettings extends SectionState {
  colorMode?: SimSettings['colorMode'];
  dateSource?: DateSource;
}

export interface Viewpoint {
  id: string;
  name: string;
  /** Null: any date. */
  time: Time | null;
  camera: CameraPose;
  view: ViewSettings;
  createdAt: string;
}

/** A moment of an animation, in seconds from its start. */
export interface Key {
  t: number;
}

export interface CameraKey extends Key {
  camera: CameraPose;
  /** How the camera moves to the next key. */
  interp: 'smooth' | 'linear' | 'step';
}

export interface DateKey extends Key {
  date: Time;
}

export interface ViewKey extends Key {
  view: ViewSettings;
}

export interface Animation {
  id: string;
  name: string;
  duration: number;
  camera: CameraKey[];
  time: DateKey[];
  view: ViewKey[];
}

export interface AnimationFrame {
  camera: CameraPose | null;
  date: Time | null;
  view: ViewSettings | null;
}

export interface Presentation {
  viewpoints: Viewpoint[];
  animations: Animation[];
}

export const defaultSimSettings: SimSettings = {
  dateSource: 'current',
  colorMode: 'profile',
  unlinked: 'ghost',
  showPaths: true,
};

/** Stands for an element that has no state. */
export const defaultElementState: Readonly<ElementState> = { visible: true, color: null, transparency: 0 };

export const emptyPresentation: Presentation = { viewpoints: [], animations: [] };
export const emptySectionState: SectionState = { cuts: [], box: null };

/** Stands for a section box while there is none. */
export const wholeSectionBox: SectionBox = { on: false, min: [0, 0, 0], max: [1, 1, 1] };
