/*
 * Ties each kind of widget to its icon and to the component that draws it. Whoever draws a card
 * looks its kind up in the table and finds the component under one of two names. Content takes a
 * schedule that is there, while FreeContent must also cope with a null schedule and gets the
 * portfolio rows as well. The name therefore tells whether a card can be drawn before a project is
 * open.
 */
import {
  BarChart3,
  Box,
  CalendarRange,
  ChartArea,
  ChartLine,
  ChartNoAxesColumn,
  ChartPie,
  Diamond,
  FolderKanban,
  Gauge,
  Hash,
  Heading,
  Image,
  LayoutGrid,
  ListChecks,
  type LucideIcon,
  Rows3,
  SlidersHorizontal,
  Table,
  Type,
} from 'lucide-react';
import type { ComponentType } from 'react';
import type { WidgetKind } from '../../core/reports/widget';
import { ActivityTableWidget } from './activity-table';
import { BannerWidget } from './banner';
import { ComboWidget } from './combo-curve';
import { ControlTableWidget } from './control-table';
import { DonutWidget } from './donut';
import { FigureCardsWidget } from './figure-cards';
import { GaugeWidget } from './gauge';
import { GroupBarsWidget } from './group-bars';
import { HistogramWidget } from './histogram';
import { KeyFiguresWidget } from './key-figures';
import { KpiTile } from './kpi-tile';
import { LookaheadWidget } from './look-ahead-table';
import { MilestonesWidget } from './milestone-table';
import { PhaseCurvesWidget } from './phase-curves';
import { PictureWidget } from './picture';
import { PortfolioWidget } from './portfolio-table';
import { ProgressSCurveWidget } from './progress-curve';
import { ProgressTableWidget } from './progress-table';
import { QuantityWidget } from './quantity-curve';
import { SCurveWidget } from './s-curve';
import { SlicerWidget } from './slicer';
import { TextWidget } from './text-note';
import type { FreeWidgetProps, WidgetProps } from './widget-props';

/** How a kind of widget looks: its icon, and what draws it with a project or also without one. */
type WidgetView = WidgetFace &
  ({ Content: ComponentType<WidgetProps> } | { FreeContent: ComponentType<FreeWidgetProps> });

/**
 * The part that both forms of a view share. Being joined to the union, it can be read without
 * first asking which component the view has.
 */
interface WidgetFace {
  /**
   * Not a key for the kind, since icons repeat: histogram and combo share one, as do cards and
   * phasecurves.
   */
  icon: LucideIcon;
  /** It shows what the dashboard is filtered by, and takes another choice. */
  choosesSlices?: true;
}

/**
 * The Record type demands an entry for every WidgetKind, so a new kind does not compile until it
 * has a view here. A component that needs a project belongs under Content. Under FreeContent its
 * props would not fit, because the schedule there may be null.
 */
export const widgetViews: Record<WidgetKind, WidgetView> = {
  kpi: { icon: Hash, Content: KpiTile },
  gauge: { icon: Gauge, Content: GaugeWidget },
  info: { icon: ListChecks, Content: KeyFiguresWidget },
  donut: { icon: ChartPie, choosesSlices: true, Content: DonutWidget },
  cards: { icon: LayoutGrid, Content: FigureCardsWidget },
  scurve: { icon: ChartLine, Content: SCurveWidget },
  pscurve: { icon: ChartArea, Content: ProgressSCurveWidget },
  phasecurves: { icon: LayoutGrid, Content: PhaseCurvesWidget },
  groupbars: { icon: BarChart3, choosesSlices: true, Content: GroupBarsWidget },
  histogram: { icon: ChartNoAxesColumn, Content: HistogramWidget },
  quantity: { icon: Box, Content: QuantityWidget },
  combo: { icon: ChartNoAxesColumn, Content: ComboWidget },
  table: { icon: Table, Content: ActivityTableWidget },
  milestones: { icon: Diamond, Content: MilestonesWidget },
  lookahead: { icon: CalendarRange, Content: LookaheadWidget },
  progress: { icon: Rows3, Content: ProgressTableWidget },
  portfolio: { icon: FolderKanban, FreeContent: PortfolioWidget },
  controltable: { icon: Rows3, choosesSlices: true, Content: ControlTableWidget },
  banner: { icon: Heading, FreeContent: BannerWidget },
  text: { icon: Type, FreeContent: TextWidget },
  image: { icon: Image, FreeContent: PictureWidget },
  slicer: { icon: SlidersHorizontal, choosesSlices: true, Content: SlicerWidget },
};
