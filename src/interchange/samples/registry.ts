/*
 * Ties each sample key to a schedule text, model boxes, crane paths and a choice of profile, and
 * assembles them into a project. Two samples are made by hand in modules of their own; the other
 * four are generated from a spec and wrapped into the same shape. buildSampleProject reads the XER
 * text as an import would, sets the baseline, links boxes to activities by a rule and then gives
 * each link its own profile. In the other direction, sampleModelKeyForFile finds a key by model
 * name, so those names must differ from each other.
 */
import { remembered } from '../../basics/remembered';
import { budgetNow, withBaseline } from '../../core/edits/baselines';
import { applyLinkRules } from '../../core/model/linking/link-rules';
import { profilesWithGrowth } from '../../core/model/profiles';
import { type EquipmentPath, emptyPresentation, type LinkRule } from '../../core/model/records';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { baselineEnds } from '../../core/schedule/span';
import { makeProjectFile, type ProjectFile } from '../project-file';
import { readXerText } from '../xer/read-schedule';
import { activityIdProperty, type DemoBox } from './boxes';
import { generateSample, type SampleSpec } from './generate';
import { gisCranePath, gisDemoBoxes, gisProfileFor } from './gis-model';
import { gisSampleXer } from './gis-schedule';
import { hotelSampleSpec } from './hotel';
import { pipelineSampleSpec } from './pipeline';
import { rcCranePath, rcDemoBoxes, rcProfileFor } from './rc-model';
import { rcSampleXer } from './rc-schedule';
import { roadSampleSpec } from './road';
import { solarSampleSpec } from './solar';

/** A fictional project that opens without any file. */
interface SampleProject {
  label: string;
  /** Stands where other projects have the name of their model file. */
  modelName: string;
  /**
   * Put over whatever the schedule has after reading the XER text.
   */
  eps: string[];
  /** What the status line says when it is open, with "{datadate}" where it tells of that. */
  done: string;
  xer: () => string;
  model: () => DemoBox[];
  /**
   * Gets the boxes that were also made into elements, so that a path names element ids the project
   * really has.
   */
  paths: (boxes: readonly DemoBox[]) => EquipmentPath[];
  /**
   * Picks the profile of a single link; generated samples decide by the activity alone and ignore
   * the type.
   */
  profileFor: (activityCode: string, ifcType: string) => string;
}

/** As menus list them. */
export const sampleOrder = ['gis', 'road', 'solar', 'pipeline', 'hotel', 'rc'] as const;

/**
 * Derived from the list, so a key added to sampleOrder does not compile until sampleRegistry has
 * an entry for it.
 */
export type SampleKey = (typeof sampleOrder)[number];

/**
 * Text, boxes and profiles of a generated sample are asked for separately, but with the same spec
 * object, so that they describe the same activities.
 */
const generatedSampleCache = remembered(generateSample);

/**
 * The specs are built as soon as this module loads, because the entries take label texts from
 * them. Generation itself waits until xer, model or profileFor is called.
 */
export const sampleRegistry: Record<SampleKey, SampleProject> = {
  gis: {
    label: '220 kV GIS substation (UAE)',
    modelName: 'Demo model: 220 kV GIS substation',
    eps: ['Nemarin Demo', 'Energy'],
    done: 'Sample loaded: 220/33 kV GIS substation, Abu Dhabi (fictional). {datadate}.',
    xer: gisSampleXer,
    model: gisDemoBoxes,
    paths: (boxes) => [gisCranePath(boxes)],
    profileFor: gisProfileFor,
  },
  rc: {
    label: 'Small RC building',
    modelName: 'Demo model',
    eps: ['Nemarin Demo', 'Buildings'],
    done: 'Demo loaded: two-storey RC building.',
    xer: rcSampleXer,
    model: rcDemoBoxes,
    paths: (boxes) => [rcCranePath(boxes)],
    profileFor: rcProfileFor,
  },
  road: generatedSampleEntry('12 km dual carriageway', roadSampleSpec()),
  solar: generatedSampleEntry('50 MWp solar PV plant', solarSampleSpec()),
  hotel: generatedSampleEntry('Hotel MEP fit-out (G+6)', hotelSampleSpec()),
  pipeline: generatedSampleEntry('25 km water pipeline', pipelineSampleSpec()),
};

/**
 * The profile here is only a start: buildSampleProject replaces it on each link it makes, while
 * the rule is stored in the project as it stands.
 */
const sampleLinkRule: LinkRule = {
  id: 'demo-rule',
  elementProperty: activityIdProperty,
  activityField: 'code',
  match: 'equals',
  caseSensitive: false,
  profileId: 'install',
};

/** The sample whose model has this name. No file holds such a model, so it is built again for a saved project. */
export function sampleModelKeyForFile(name: string | null): SampleKey | null {
  // A null name equals no modelName, so it gives null like an unknown one.
  return sampleOrder.find((key) => sampleRegistry[key].modelName === name) ?? null;
}

/** A sample as a whole project: its schedule, linked to its model. */
export function buildSampleProject(key: SampleKey): ProjectFile {
  const { modelName, eps, xer, model, paths, profileFor } = sampleRegistry[key];
  // The eps comes after the spread so that it wins over the one in the schedule.
  const schedule = { ...withContractBaseline(readXerText(xer())), eps };
  const boxes = model();
  const elements = boxes.map(({ element }) => element);
  const links = applyLinkRules([sampleLinkRule], elements, schedule).map((link) => {
    // The lookups cannot miss, since the links were just made from these same activities and
    // elements.
    const { code } = byId(schedule.activities).get(link.activityId)!;
    return { ...link, profileId: profileFor(code, byId(elements).get(link.elementId)!.ifcType) };
  });
  return makeProjectFile({
    modelFileName: modelName,
    modelIssue: null,
    schedule,
    links,
    rules: [sampleLinkRule],
    profiles: profilesWithGrowth(),
    segments: [],
    groups: [],
    paths: paths(boxes),
    presentation: emptyPresentation,
  });
}

/** The plan of a sample is what its client approved, which no XER file can say. */
function withContractBaseline(schedule: Schedule): Schedule {
  // The baseline is dated by the start of the plan and not by the clock, so building a sample
  // twice gives the same baseline dates.
  const dataDate = baselineEnds(schedule.activities).start!;
  const info = { name: 'Contract baseline', dataDate, assignedAt: new Date(dataDate).toISOString() };
  // The dates were read from the XER text; the budget is counted from the assignments of the
  // schedule as it was before this baseline.
  return withBaseline(schedule, info, (activity) => ({
    start: activity.baselineStart,
    finish: activity.baselineFinish,
    budget: budgetNow(schedule, activity),
  }));
}

function generatedSampleEntry(label: string, spec: SampleSpec): SampleProject {
  // In done, the name is filled in now, but "{datadate}" has no dollar sign and stays as text for
  // whoever shows the status line.
  return {
    label,
    modelName: spec.modelName,
    eps: spec.eps,
    done: `Sample loaded: ${spec.name} (fictional). {datadate}.`,
    xer: () => generatedSampleCache(spec).xer,
    model: () => generatedSampleCache(spec).boxes,
    paths: () => [],
    profileFor: (activityCode) => generatedSampleCache(spec).profileFor(activityCode),
  };
}
